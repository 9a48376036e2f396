#include "hud/panels/MenuLayerHUDHarvest.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "hud/overlay/HarvestItem.h"
#include "hud/widgets/Amounts.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "screens/popups/PopupData.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/jobs/HarvestableBuilding.h"
#include "world/WeatherManager.h"

namespace {

constexpr const char* kOnePersonImage = "SVG/PNG/1Person.png";

WeatherManager::Season currentSeason() { return WeatherManager::Instance().GetCurrentSeason(); }

const ResourceBundle& nextExpeditionCost(BoatHouse& boatHouse) {
  static const ResourceBundle nothing;
  const auto* row = boatHouse.GetExpeditionData()->m_Data;
  return row ? row->m_Costs : nothing;
}

PeopleManager::People allocateCrew(int people, Building& building) {
  return GameWorld::GetInstance()->GetPeopleManager().AllocatePeople(people, &building,
                                                                     PeopleManager::Person::eHarvesting);
}

}  // namespace

// ---- the parts of the panel ----

void MenuLayerHUDHarvest::HarvestItem::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Root, name);
  scene.Bind(m_QuantityBG, name + "_Well");
  scene.Bind(m_Title, name + "_Title");
  scene.Bind(m_Quantity, name + "_Count");
  scene.Bind(m_Icon, name + "_Icon");
  scene.Bind(m_ResourceName, name + "_Name");
  for (SVGText* text : {m_Quantity, m_ResourceName}) text->SetTextBoxType(SVGTextBox_Fit);
}

void MenuLayerHUDHarvest::HarvestItem::SetResource(const std::string& resourceId) {
  Economy::Instance().SetResourceIcon(*m_Icon, resourceId);
  m_ResourceName->SetTextTag(resourceId);
}

const std::string& MenuLayerHUDHarvest::HarvestItem::GetName() const { return m_ResourceName->GetText(); }

void MenuLayerHUDHarvest::HarvestItem::SetQuantity(const std::string& amount) {
  m_Quantity->SetText(amount);
  m_Quantity->SetVisible(!amount.empty());
  m_QuantityBG->SetVisible(!amount.empty());
}

void MenuLayerHUDHarvest::PersonItem::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Image, name + "_Image");
  scene.Bind(m_Button, name + "_Button");
  scene.Bind(m_Time, name + "_Time");
  scene.Bind(m_Amount, name + "_Amount");
}

void MenuLayerHUDHarvest::PersonItem::Show(int people, int seconds) {
  m_People = people;
  m_Seconds = seconds;
  m_Amount->SetNumber(people, SVGTextNumberFormat_General);
  showDuration(*m_Time, seconds);
}

void MenuLayerHUDHarvest::PersonItem::SetActive(bool isActive) {
  m_IsActive = isActive;
  m_Image->SetColour(isActive ? Colour() : Colour{.5f, .5f, .5f, .75f});
}

void MenuLayerHUDHarvest::PersonItem::SetChosen(bool isChosen) {
  m_IsChosen = isChosen;
  m_Button->SetVisible(isChosen);
}

void MenuLayerHUDHarvest::ExpeditionRequirement::Bind(const SceneBinder& scene, const std::string& name) {
  scene.Bind(m_Icon, name + "_Icon");
  scene.Bind(m_Name, name + "_Name");
  scene.Bind(m_Amount, name + "_Amount");
  scene.Bind(m_Frame, name + "_Frame");
  m_Amount->SetTextBoxType(SVGTextBox_Fit);
}

void MenuLayerHUDHarvest::ExpeditionRequirement::Set(const std::string& resource, int have, int amount) {
  SetVisible(true);
  m_Amount->SetFillColour(have < amount ? GameConfig::COLOR_WARNING : Colour());
  m_Amount->SetStrokeColour(have < amount ? kLightOutline : kDarkOutline);
  m_Amount->SetText(writeAmountOf(have, amount, "/"));
  m_Name->SetTextTag(resource);
  Economy::Instance().SetResourceIcon(*m_Icon, resource);
}

void MenuLayerHUDHarvest::ExpeditionRequirement::SetVisible(bool isVisible) {
  for (SVGEntity* part : std::initializer_list<SVGEntity*>{m_Icon, m_Name, m_Amount, m_Frame})
    part->SetVisible(isVisible);
}

// ---- opening and closing ----

bool MenuLayerHUDHarvest::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Bind(m_ButtonBG, "Button01_006");
  Bind(m_ButtonText, "Harvest");
  Bind(m_Title, "VAR:HarvestTitle");
  Bind(m_Colonizer_NULL, "Colonizer_NULL");
  Bind(m_Requires_NULL, "Requires_NULL");
  Bind(m_ExitButton, "Exit_Null");
  m_Reward.Bind(Scene(), "Reward");
  m_Equip.Bind(Scene(), "Equip");
  m_Consumable.Bind(Scene(), "Consumable");
  for (int i = 1; PersonItem & choice : m_People) choice.Bind(Scene(), numbered("People#", i++));
  for (int i = 1; ExpeditionRequirement & row : m_ExpeditionRequirements) row.Bind(Scene(), numbered("Item0#", i++));
  m_EquipRestX = m_Equip.m_Root->GetPosition().x;
  m_Reward.m_Title->SetVisible(false);
  return isInstanced;
}

void MenuLayerHUDHarvest::EnterPage() {
  ScaleOnTablet({"Window_Null"}, GameConfig::IPAD_ASPECT_SCALE_HARVEST_MENU);
  MenuLayerSlideOutMenu::EnterPage();
  if (!GameWorld::GetInstance()) return startPage(Page::HUD);

  m_HarvestTarget = dynamic_cast<HarvestableBuilding*>(m_InstigatingBuilding.Get());
  m_BoatHouse = dynamic_cast<BoatHouse*>(m_InstigatingBuilding.Get());
  m_ColoniserMode = !m_HarvestTarget && m_BoatHouse;
  m_HarvestAction =
      m_HarvestTarget ? HarvestDatabase::Instance().GetAction(m_HarvestTarget->GetDesiredHarvestAction()) : nullptr;
  m_AvailablePeople = CountAvailablePeople();
  m_PeopleSelected = 0;
  m_Colonizer_NULL->SetVisible(m_ColoniserMode);
  m_Requires_NULL->SetVisible(!m_ColoniserMode);

  if (m_ColoniserMode) return EnterExpeditionMode();
  if (m_HarvestAction) return EnterHarvestMode();
  // The player has tapped elsewhere while the page was changing.
  Kiv::Debug::LogWarning(m_HarvestTarget ? "Can't harvest if no DesiredHarvestAction is selected"
                                         : "Can't harvest if no harvestable building is selected");
  returnToIsland();
}

void MenuLayerHUDHarvest::EnterHarvestMode() {
  for (int crew = 1; PersonItem & choice : m_People) {
    choice.m_Image->SetTexture(crew == 1 ? kOnePersonImage : numbered("SVG/PNG/#People.png", crew));
    crew++;
  }
  if (const std::string title = phrase(m_HarvestAction->ActionId(), ""); !title.empty())
    m_Title->SetText(title);
  else
    m_Title->SetTextTag(m_HarvestAction->GetResourceId(currentSeason()));
  UpdateItems();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_OPEN_HARVEST, m_HarvestTarget->GetDatabaseID());
  SetPeopleSelected(0);
}

void MenuLayerHUDHarvest::EnterExpeditionMode() {
  for (PersonItem& choice : m_People) choice.m_Image->SetTexture(kOnePersonImage);
  m_Title->SetTextTag("TradeExpedition");
  UpdateItems();
  SetPeopleSelected(0);
}

bool MenuLayerHUDHarvest::ExitPage(eMenuAction action) {
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  m_HarvestTarget = nullptr;
  return true;
}

int MenuLayerHUDHarvest::CountAvailablePeople() const {
  const int available = GameWorld::GetInstance()->GetPeopleManager().GetAvailablePeopleCount();
  return m_ColoniserMode ? available : std::min(available, int(kChoices));
}

// ---- what it shows ----

void MenuLayerHUDHarvest::UpdateItems() {
  // A lesson keeps the player only in the panel of the building that it is about.
  const QuestManager& quests = QuestManager::Instance();
  m_ExitButton->SetVisible(!m_HarvestTarget || !quests.IsTutorialHarvestQuestActive() ||
                           m_HarvestTarget->GetDatabaseID() != quests.GetQuestBuildingFocusId());
  m_Reward.SetVisible(m_AvailablePeople > 0);
  if (m_ColoniserMode)
    UpdateItemsColonizer();
  else
    UpdateItemsHarvest();
  for (PersonItem& choice : m_People) choice.SetActive(m_AvailablePeople >= choice.m_People);
}

void MenuLayerHUDHarvest::UpdateItemsHarvest() {
  const std::string& tool = m_HarvestAction->GetToolId(currentSeason());
  m_Equip.SetVisible(!tool.empty());
  m_Equip.SetQuantity("");
  if (!tool.empty()) m_Equip.SetResource(tool);
  // Where no crew costs anything, the tool's card closes the gap that the consumable's card leaves.
  const bool hasCost = m_HarvestAction->ConsumableAmount() > 0 || m_HarvestAction->GetWaterRequired(kChoices) > 0;
  m_Equip.m_Root->SetPositionX(hasCost ? m_EquipRestX : m_Consumable.m_Root->GetPosition().x);

  const float penalty = m_HarvestTarget->GetProductionTimePenaltyRatio();
  for (int crew = 1; PersonItem & choice : m_People) {
    const float seconds = m_HarvestAction->GetSecondsToComplete(crew);
    choice.Show(crew++, int(seconds) + int(std::nearbyint(seconds * penalty)));
  }
  UpdateConsumable();
}

void MenuLayerHUDHarvest::UpdateItemsColonizer() {
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  for (int slot = 0; PersonItem & choice : m_People) {
    choice.Show(settings.GetIntSetting(numbered("COLONISER_PEOPLE_SLOT_#", slot)),
                settings.GetIntSetting(numbered("COlONISER_TIME_SLOT_#", slot)));  // the table has the small l too
    slot++;
  }
  UpdateExpeditionCost();
}

void MenuLayerHUDHarvest::UpdateExpeditionCost() {
  const Economy& economy = Economy::Instance();
  const ResourceBundle& cost = nextExpeditionCost(*m_BoatHouse);
  auto row = m_ExpeditionRequirements.begin();
  const auto addRow = [&](const std::string& resource, int have, int amount) {
    if (row != m_ExpeditionRequirements.end()) row++->Set(resource, have, amount);
  };
  for (const auto& [resource, amount] : cost.m_Resources) addRow(resource, economy.GetResourceAmount(resource), amount);
  if (cost.m_Coins > 0) addRow("Coins", economy.Coins(), cost.m_Coins);
  if (cost.m_Premium > 0) addRow("Premium", economy.Premium(), cost.m_Premium);
  while (row != m_ExpeditionRequirements.end()) row++->SetVisible(false);
}

// The card shows the action's consumable, or else the water that the chosen crew needs.
void MenuLayerHUDHarvest::UpdateConsumable() {
  const ResourceBundle cost = GetHarvestCost();
  m_Consumable.SetVisible(!cost.m_Resources.IsEmpty());
  if (cost.m_Resources.IsEmpty()) return;
  if (cost.m_Resources.Size() > 1) Kiv::Debug::LogError("HARVEST ACTION HAS BOTH CONSUMABLE AND WATER COST!!!!");

  const auto& [resource, needed] = *cost.m_Resources.begin();
  const int owned = Economy::Instance().GetResourceAmount(resource);
  m_Consumable.SetResource(resource);
  m_Consumable.SetQuantity(writeAmountOf(owned, needed, "/"));
  tintByAffordability(*m_Consumable.m_Quantity, owned >= needed);
}

void MenuLayerHUDHarvest::SetPeopleSelected(int amount) {
  m_PeopleSelected = amount;
  for (PersonItem& choice : m_People) choice.SetChosen(choice.m_People == amount);
  if (!m_ColoniserMode) UpdateConsumable();
  UpdateReward();
  UpdateStartButton();
}

void MenuLayerHUDHarvest::UpdateReward() {
  if (m_ColoniserMode) {
    m_Reward.SetResource("TradeCrate");
    m_Reward.SetQuantity("");
    return;
  }
  const int yield = m_PeopleSelected > 0 ? int(m_HarvestAction->GetAmountOnComplete(m_PeopleSelected)) : 0;
  m_Reward.SetResource(m_HarvestAction->GetResourceId(currentSeason()));
  m_Reward.SetQuantity("+" + std::to_string(yield));
}

void MenuLayerHUDHarvest::UpdateStartButton() {
  const bool isChosen = m_PeopleSelected > 0;
  m_ButtonBG->SetOpacity(isChosen ? 1 : .5f);
  m_ButtonBG->SetTexture(isChosen ? "SVG/PNG/Large_Lozenge_Button2.png" : "SVG/PNG/Large_Lozenge_Button.png");
  if (m_PeopleSelected > 1)
    m_ButtonText->SetText(phraseWith("SendXPeople", {std::to_string(m_PeopleSelected)}));
  else if (isChosen)
    m_ButtonText->SetText(phrase("Send1Person"));
  else if (std::ranges::any_of(m_People, &PersonItem::m_IsActive))
    m_ButtonText->SetText(phrase("NoPeopleSelected"));
  else
    m_ButtonText->SetText(phrase(m_ColoniserMode ? "NotEnoughAvailablePeople" : "NoPeopleAvailable"));
  ::HarvestItem::RefreshBG(m_ButtonText, m_ButtonBG);
}

// ---- what the player does ----

void MenuLayerHUDHarvest::Process() {
  MenuLayerSlideOutMenu::Process();
  if (!HasFocus()) return;
  if (const int available = CountAvailablePeople(); available != m_AvailablePeople) {
    m_AvailablePeople = available;
    UpdateItems();
    UpdateStartButton();
  }
  // The player can collect loads while the panel is open.
  if (m_ColoniserMode && m_BoatHouse) UpdateExpeditionCost();
  if (!m_ColoniserMode && m_HarvestAction) UpdateConsumable();
  HandleMenuEvent();
}

bool MenuLayerHUDHarvest::OnMenuEvent(int code) {
  if (code == eExit) {
    returnToIsland();
  } else if (code == eHarvest) {
    if (m_PeopleSelected > 0) Start();
  } else if (code >= eOne && code <= eFive) {
    if (const PersonItem& choice = m_People[size_t(code - eOne)]; choice.m_IsActive) SetPeopleSelected(choice.m_People);
    UpdateItems();
  } else if (code == eEquip || code == eConsumable) {
    const HarvestItem& item = code == eEquip ? m_Equip : m_Consumable;
    if (item.m_Root->IsShown()) TechTree::Instance().ShowResourceSourcePopup(item.GetName());
  } else {
    return false;
  }
  return true;
}

void MenuLayerHUDHarvest::Start() {
  const auto choice = std::ranges::find(m_People, true, &PersonItem::m_IsChosen);
  if (choice == m_People.end() || m_AvailablePeople < choice->m_People)
    queueNotice("Harvest_NotEnoughPeople_Title", "Harvest_NotEnoughPeople_Msg");
  else if (m_ColoniserMode)
    StartExpedition(*choice);
  else
    StartHarvest();
}

// The consumable comes first. If that is water too, the two amounts add up.
ResourceBundle MenuLayerHUDHarvest::GetHarvestCost() const {
  ResourceBundle cost;
  if (m_HarvestAction->ConsumableAmount() > 0)
    cost.SetResource(m_HarvestAction->ConsumableId(), m_HarvestAction->ConsumableAmount());
  const int water = m_PeopleSelected > 0 ? m_HarvestAction->GetWaterRequired(m_PeopleSelected) : 0;
  if (water > 0) cost.m_Resources[GameConfig::RESOURCE_ID_WATER] += water;
  return cost;
}

void MenuLayerHUDHarvest::StartHarvest() {
  Economy& economy = Economy::Instance();
  if (!economy.HasResources(ResourceBundle(m_HarvestAction->GetToolId(currentSeason()), c_RequiredNumberOfTools)))
    return queueNotice("Harvest_MissingRequirement_Title", "Harvest_MissingRequirement_Msg");
  if (economy.XpLevelTruncated() < m_HarvestAction->UnlocksAtXpLevel()) return;
  economy.SpendResources(
      std::make_shared<ResourceBundle>(GetHarvestCost()),
      [target = m_HarvestTarget, people = m_PeopleSelected] { PaidForHarvestCallback(target, people); });
}

void MenuLayerHUDHarvest::StartExpedition(const PersonItem& choice) {
  Economy::Instance().SpendResources(std::make_shared<ResourceBundle>(nextExpeditionCost(*m_BoatHouse)),
                                     [boatHouse = m_BoatHouse, people = choice.m_People, seconds = choice.m_Seconds] {
                                       PaidForExpeditionCallback(boatHouse, people, seconds);
                                     });
}

void MenuLayerHUDHarvest::PaidForHarvestCallback(const Ref<HarvestableBuilding>& target, int people) {
  if (target) target->StartHarvesting(allocateCrew(people, *target));
  returnToIsland();
}

void MenuLayerHUDHarvest::PaidForExpeditionCallback(const Ref<BoatHouse>& boatHouse, int people, int seconds) {
  if (boatHouse) boatHouse->StartExpedition(allocateCrew(people, *boatHouse), seconds);
  returnToIsland();
}
