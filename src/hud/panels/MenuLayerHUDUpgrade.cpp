/*
 * Fills the panel that offers a building's next level, and starts the upgrade once the player
 * pays. SetBuilding has to come before the page starts, because EnterPage asserts on the building
 * and fills the panel from it, and ExitPage lets it go. While the page runs, Process keeps the
 * prices up to date with what the player owns. A confirm goes from OnMenuEvent to Purchase, which
 * hands Economy the cost and a callback; OnPurchaseUpgrade then works from the building it was
 * given and no longer from the panel.
 */
#include "hud/panels/MenuLayerHUDUpgrade.h"

#include <cmath>

#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/widgets/Amounts.h"
#include "screens/Pages.h"
#include "screens/ReturnToIsland.h"
#include "services/analytics/AnalyticsEvent.h"
#include "villagers/jobs/CraftingBuilding.h"

// For a building at level 2 this looks up level 3. A null result means that there is nothing to
// upgrade to.
static const EconomyLevelData* nextLevelOf(const Building& building) {
  return building.GetEconomyDataForLevel(building.GetLevel() + 1);
}

// Purchase charges this cost and the analytics event reports it, so the two agree even while
// building is free.
static ResourceBundle costOf(const EconomyLevelData& level) {
  return GameCheats::BUILD_MENU_IS_FREE ? ResourceBundle() : ResourceBundle(level, false);
}

bool MenuLayerHUDUpgrade::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Bind(m_FutureRender, "Future_Image");
  Bind(m_UpgradeToLevel, "UpgradeToLevel");
  Bind(m_Title, "Upgrade_001");
  m_Title->SetTextBoxType(SVGTextBox_Fit);
  Bind(m_TimeCost, "Time");
  Bind(m_CoinCost, "Price");
  Bind(m_Upgrade, "Upgrade_Null");
  Bind(m_PreReq, "PreReq_Null");
  Bind(m_PreReqExplanation, "PreReqExplanation");
  Bind(m_HealthIncreaseText, "Health_Increase");
  Bind(m_HealthCurrent, "HealthCurrent");
  Bind(m_HealthNext, "HealthNew");
  Bind(m_HealthNull, "Health_NULL");
  m_ResourcePeople.Bind(Scene(), "People");
  m_ResourceUpgrade.Bind(Scene(), "Benefit");
  // The four slots take the numbers 0 to 3 in order. OnMenuEvent relies on that order to turn an
  // ingredient's code back into its slot.
  for (int i = 0; UpgradeResource & item : m_Items) item.Bind(Scene(), numbered("Item#", i++));
  return isInstanced;
}

void MenuLayerHUDUpgrade::EnterPage() {
  MenuLayerSlideOutMenu::EnterPage();
  Kiv::Debug::Assert(m_Building, "Cannot upgrade a null building. Did you call SetBuilding?");
  RefreshItems();
  ScaleOnTablet({"Left:AlignTop", "Left:AlignBottom"});
}

// The building is dropped only after the base class has agreed to the exit. Without a building
// Process finds no next level, so dropping it earlier would make a page whose exit was refused
// close itself.
bool MenuLayerHUDUpgrade::ExitPage(eMenuAction action) {
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  m_Building = nullptr;
  return true;
}

const EconomyLevelData* MenuLayerHUDUpgrade::GetNextLevel() const {
  return m_Building ? nextLevelOf(*m_Building) : nullptr;
}

// ---- what it shows ----

void MenuLayerHUDUpgrade::RefreshItems() {
  if (!m_Building) return;
  const int level = m_Building->GetLevel();
  m_Title->SetText(phraseWith("BuildingLevel", {phrase(m_Building->GetDatabaseID()), std::to_string(level)}));
  const EconomyLevelData *current = m_Building->GetEconomyDataForLevel(level), *next = GetNextLevel();
  // At the last level only the title has been written by now. The other parts keep their old
  // content, and Process closes the panel.
  if (!current || !next) return;

  showDuration(*m_TimeCost, next->GetBuildTime());
  next->LoadBuildingRender(*m_FutureRender);
  ShowBenefit(*next);
  m_UpgradeToLevel->SetText(phraseWith("UpgradeToLevel", {std::to_string(level + 1)}));
  ShowHealth(*current, *next);
  ShowCosts(*next);
  ShowPrerequisites(*next);
}

// The bonus of a workshop is one more slot, which does not come if the player has bought it before.
void MenuLayerHUDUpgrade::ShowBenefit(const EconomyLevelData& next) {
  // Null for a building that does no crafting; the image name alone then decides whether there is
  // a benefit to show.
  auto* workshop = dynamic_cast<CraftingBuilding*>(m_Building.Get());
  const bool hasBenefit = !next.m_UpgradeBounsImage.empty() && (!workshop || workshop->CanPurchaseACraftingSlot());
  m_ResourceUpgrade.m_Quantity->SetText("+" + std::to_string(next.m_UpgradeBonusAmount));
  // An amount of 0 hides just the number, so a benefit can also appear as a bare icon.
  m_ResourceUpgrade.m_Quantity->SetVisible(next.m_UpgradeBonusAmount > 0);
  if (hasBenefit) m_ResourceUpgrade.m_Icon->SetTexture(next.m_UpgradeBounsImage);
  m_ResourceUpgrade.m_Icon->SetVisible(hasBenefit);
  m_ResourceUpgrade.m_Root->SetVisible(hasBenefit);
}

// A full bar stands for the health of the building's highest level.
void MenuLayerHUDUpgrade::ShowHealth(const EconomyLevelData& current, const EconomyLevelData& next) {
  const EconomyLevelData* top = &next;
  while (const EconomyLevelData* higher = m_Building->GetEconomyDataForLevel(top->m_Level + 1)) top = higher;

  // Rounded down, so a gain of 12.7 reads as +12, and one of 0.6 counts as none and hides the
  // health group.
  const int gain = int(std::floor(next.m_HP - current.m_HP));
  m_HealthNull->SetVisible(gain > 0);
  m_HealthIncreaseText->SetText("+" + std::to_string(gain));
  // With 100 health now, 150 at the next level and 200 at the top, the bars fill to a half and
  // three quarters. The test for a top of 0 avoids a division by zero.
  m_HealthCurrent->SetHorizontalFillCrop(top->m_HP > 0 ? current.m_HP / top->m_HP : 1);
  m_HealthNext->SetHorizontalFillCrop(top->m_HP > 0 ? next.m_HP / top->m_HP : 0);
}

void MenuLayerHUDUpgrade::ShowCosts(const EconomyLevelData& next) {
  m_ResourcePeople.ShowResource("People", next.m_BuildCostPeople);
  // Every slot is switched off first, since this level may need fewer resources than the one shown
  // before.
  for (UpgradeResource& item : m_Items) item.SetEnabled(false);
  size_t index = 0;
  for (const auto& [id, cost] : next.m_ResourceCosts) CreateItemIfRequired(cost, id, index);
  UpdateOwned(next);
}

// Villagers come home and loads are collected while the panel is open.
void MenuLayerHUDUpgrade::UpdateOwned(const EconomyLevelData& next) {
  showPrice(*m_CoinCost, next.BuildCostCoins(), Economy::Instance().Coins());
  m_ResourcePeople.UpdateQuantity();
  for (UpgradeResource& item : m_Items) item.UpdateQuantity();
}

// The index moves on only when a slot is filled: costs of 5, 0 and 3 land in slots 0 and 1. Once
// all four slots are taken, a further resource is logged instead of drawn.
void MenuLayerHUDUpgrade::CreateItemIfRequired(int cost, const std::string& id, size_t& index) {
  if (cost <= 0) return;
  if (index < m_Items.size())
    m_Items[index++].ShowResource(id, cost);
  else
    Kiv::Debug::LogError("Not enough items to display ", id, ". Player may not be charged");
}

void MenuLayerHUDUpgrade::ShowPrerequisites(const EconomyLevelData& next) {
  TechTree::PreReqFailure failure;
  // The check explains a refusal through its second argument, so the explanation is read only when
  // the answer is no.
  const bool areMet = TechTree::Instance().HasBuildingMetPrerequisites(&next, failure);
  m_Upgrade->SetVisible(areMet);
  m_PreReq->SetVisible(!areMet);
  if (!areMet) m_PreReqExplanation->SetText(failure.GetExplanation());
}

// ---- what the player does ----

void MenuLayerHUDUpgrade::Process() {
  MenuLayerSlideOutMenu::Process();
  // The next level is looked up afresh each time, so the panel notices when there is none left. It
  // closes itself only while it has the focus.
  if (const EconomyLevelData* next = GetNextLevel())
    UpdateOwned(*next);
  else if (HasFocus())
    CloseMenu(Page::HUD);
  HandleMenuEvent();
}

bool MenuLayerHUDUpgrade::OnMenuEvent(int code) {
  if (code == eExit) {
    returnToIsland();
    MenuLayerHUDBuildMenu::ShowOnEnter();
  } else if (code == eUpgrade) {
    Purchase();
  } else if (code >= eIngredient0 && code <= eIngredient3) {
    // The ingredient codes run from 510 to 513 without a gap, so 512 gives slot 2. The range has
    // to match the size of m_Items.
    const std::string& resource = m_Items[size_t(code - eIngredient0)].m_ResourceID;
    if (GetNextLevel() && !resource.empty()) TechTree::Instance().ShowResourceSourcePopup(resource);
  } else {
    return false;
  }
  return true;
}

// When something is short, the callback comes later from the exchange popup, so it holds on to the building itself.
void MenuLayerHUDUpgrade::Purchase() {
  const EconomyLevelData* next = GetNextLevel();
  if (!next) return;
  Economy::Instance().SpendResources(std::make_shared<ResourceBundle>(costOf(*next)),
                                     [building = m_Building] { OnPurchaseUpgrade(building); });
  // This happens at once, whether the callback has already run or still waits for the popup.
  GameWorld::GetInstance()->CancelCurrentSelection();
}

// May run after the panel has closed and dropped m_Building, so it is static and uses only its
// argument. The next level is looked up again because the building may have changed or gone since
// the purchase began.
void MenuLayerHUDUpgrade::OnPurchaseUpgrade(const Ref<Building>& building) {
  const EconomyLevelData* next = building ? nextLevelOf(*building) : nullptr;
  if (!next) return;
  // Taken before StartUpgrade, so that the event describes the level that was bought, whatever
  // that call does to the building.
  const ResourceBundle cost = costOf(*next);
  building->StartUpgrade();
  startPage(Page::HUD);

  AnalyticsEvent event("buildStarted");
  event.AddResources(cost);
  event.SetParameter("buildingLevel", next->m_Level);
  event.SetParameter("buildingName", building->GetDatabaseID());
  event.SetParameter("xLocation", int(building->GetPosition().x));
  event.SetParameter("yLocation", int(building->GetPosition().y));
  event.SetParameter("grindCurrencyCost", cost.m_Coins);
  event.SetParameter("timeToComplete", building->GetBuildTimeLeft());
  Analytics::Instance().RecordEvent(event);
}
