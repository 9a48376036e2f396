#include "hud/panels/MenuLayerHUDCampStatus.h"

#include <algorithm>
#include <cmath>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/scene/SVGImage.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/shell/GameWorld.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "engine/base/Random.h"
#include "hud/widgets/Amounts.h"
#include "presentation/camera/CameraController.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerCharacterNamePopup.h"
#include "villagers/characters/AICharacter.h"
#include "villagers/characters/CharacterMessageDatabase.h"
#include "world/CampFire.h"
#include "world/CampFireDatabase.h"
#include "world/SleepingShelter.h"

static constexpr const char* kStatsToDisplay[] = {
    StatsManager::StatID_SeasonComplete,      StatsManager::StatID_ItemHarvest,
    StatsManager::StatID_ScavengeHarvest,     StatsManager::StatID_CraftComplete,
    StatsManager::StatID_ProductionCancelled, StatsManager::StatID_BuildingPurchased,
    StatsManager::StatID_UpgradeComplete,     StatsManager::StatID_StartRepair,
    StatsManager::StatID_RepairComplete,      StatsManager::StatID_QuestComplete,
    StatsManager::StatID_QuestCanceled,       StatsManager::StatID_AchievementClaimed,
    StatsManager::StatID_PopulationIncrease,  StatsManager::StatID_PopulationDecrease,
    StatsManager::StatID_ObstacleRemoved,     StatsManager::StatID_SpaceCleared,
    StatsManager::StatID_WeatherEventComplete};

static void showRows(MenuScrollPanel* list, size_t count) {
  if (!list) return;
  list->SetVirtualSize(int(count));
  list->Reset();
  list->RefreshItems();
}

MenuLayerHUDCampStatus::~MenuLayerHUDCampStatus() {
  MenuOptionCampStatRow::SetData(nullptr);
  MenuOptionPeopleStatusRow::SetData(nullptr);
  s_DefaultTab = eCamp;
}

void MenuLayerHUDCampStatus::OpenMenu(Tab defaultTab) {
  s_DefaultTab = defaultTab;
  if (auto* panel = findLayer<MenuLayerHUDCampStatus>(); panel && isOnPage(Page::CampStatus))
    panel->SetTab(defaultTab, false);
  else
    startPage(Page::CampStatus);
}

bool MenuLayerHUDCampStatus::Instance() {
  const bool isInstanced = MenuLayerSlideOutMenu::Instance();
  Bind(m_WellBeingNumber, "VAR_Wellbeing");
  Bind(m_WellBeingImage, "Fire_WellbeingImage");
  Bind(m_CampStatsRoot, "CampStats_Root");
  Bind(m_StatsScrollRoot, "Stats_ScrollArea");
  Bind(m_PeopleStatusRoot, "People_Root");
  Bind(m_PeopleScrollRoot, "People_ScrollArea");
  Bind(m_PeopleMenuBottom, "AddPeopleArea");
  Bind(m_NoShelterNote, "NoShelterNote");
  m_StatsScrollPanel = FindScrollPanel("Stats_Scroll_NULL");
  m_PeopleScrollPanel = FindScrollPanel("People_Scroll_NULL");

  // The lists' key `grows` in the scene must match these factors.
  if (MenuRoot::Instance()->IsIPadAspect()) {
    m_PeopleScrollRoot->SetHeight(m_PeopleScrollRoot->GetSize().y / .77f);
    m_StatsScrollRoot->SetHeight(m_StatsScrollRoot->GetSize().y / .69f);
  }
  ScaleOnTablet({"Right:aligntop", "Right:alignbottom", "Right:AlignBottom_001"});
  m_PeopleScrollRoot->SetClipBox(true, true);
  m_StatsScrollRoot->SetClipBox(true, true);
  return isInstanced;
}

void MenuLayerHUDCampStatus::EnterPage() {
  if (GameWorld* world = GameWorld::GetInstance()) {
    Building* shelter = s_DefaultTab == ePeople ? world->FindBuildingByID("Shelter1") : nullptr;
    // Set first, since a damaged building asks for its repair at once, and the way back leads to this panel.
    m_InstigatingBuilding = shelter ? shelter : CampFire::GetInstance();
    world->SelectBuilding(m_InstigatingBuilding, true);
  }
  MenuLayerSlideOutMenu::EnterPage();  // it stops all sequences, so the tab is set afterwards

  m_PeopleScrollData.clear();  // these villagers may belong to a world that has been unloaded since
  showRows(m_StatsScrollPanel, 0);
  showRows(m_PeopleScrollPanel, 0);
  m_FollowPerson = nullptr;
  SetTab(s_DefaultTab, true);
  constexpr float kAtOnce = 1000;  // the last visit may have ended in the middle of a switch
  PlayTabSequence(m_Tab, kAtOnce);
}

bool MenuLayerHUDCampStatus::ExitPage(eMenuAction action) {
  if (!MenuLayerSlideOutMenu::ExitPage(action)) return false;
  if (CameraController* camera = CameraController::GetInstance()) camera->SuppressAutoScroll(false);
  if (MenuRoot::Instance()->GetNextMenuName() != Page::Repair) s_DefaultTab = eCamp;  // the player may come back
  return true;
}

// ---- the tabs ----

void MenuLayerHUDCampStatus::SetTab(Tab tab, bool forceRefresh) {
  if (tab == m_Tab && !forceRefresh) return;
  if (tab != m_Tab) PlayTabSequence(tab, 1);
  m_Tab = tab;
  for (SVGEntity* part : {m_PeopleStatusRoot, m_PeopleScrollRoot}) part->SetVisible(tab == ePeople);
  m_PeopleMenuBottom->SetVisible(tab == ePeople && SleepingShelter::IsFinished());
  m_NoShelterNote->SetVisible(tab == ePeople && !SleepingShelter::IsFinished());
  for (SVGEntity* part : {m_CampStatsRoot, m_StatsScrollRoot}) part->SetVisible(tab == eCamp);
  if (tab == ePeople) {
    PopulatePeopleScroller();
  } else {
    ShowWellBeing();
    PopulateStatsScroller();
  }
}

void MenuLayerHUDCampStatus::PlayTabSequence(Tab tab, float rate) {
  GetSubAnimationPlayer(0)->PlaySequence(GetSequence(tab == ePeople ? "Tab1-2" : "Tab2-1"), 0, rate, false, 0);
}

void MenuLayerHUDCampStatus::ShowWellBeing() {
  const float wellbeing = StatsManager::Instance().GetWellBeing();
  m_WellBeingNumber->SetText(std::to_string(int(std::nearbyint(std::clamp(wellbeing, 0.f, 100.f)))) + "%");
  if (const auto* level = CampFireDatabase::Instance().GetLevelData(wellbeing))
    m_WellBeingImage->SetTexture(level->m_UIImage);
}

// All of these statistics are counts.
void MenuLayerHUDCampStatus::PopulateStatsScroller() {
  m_StatsScrollData.clear();
  for (const std::string id : kStatsToDisplay)
    m_StatsScrollData.push_back({phrase("StatName_" + id), writeAmount(toInt(StatsManager::Instance().GetStat(id)))});
  MenuOptionCampStatRow::SetData(&m_StatsScrollData);
  showRows(m_StatsScrollPanel, m_StatsScrollData.size());
}

void MenuLayerHUDCampStatus::PopulatePeopleScroller() {
  m_PeopleScrollData.clear();
  if (GameWorld* world = GameWorld::GetInstance())
    for (const auto& person : world->GetPeopleManager().GetAllPeople()) m_PeopleScrollData.push_back({person, ""});
  // If the building has just asked for its repair, that page opens at once, and the way back fills the list again.
  if (!isChangingPage()) AddChatter();
  MenuOptionPeopleStatusRow::SetData(&m_PeopleScrollData);
  showRows(m_PeopleScrollPanel, m_PeopleScrollData.size());
}

// Between a quarter and half of the villagers say something.
void MenuLayerHUDCampStatus::AddChatter() {
  const int count = int(m_PeopleScrollData.size());
  for (int lines = count > 0 ? Random::Range(count / 4, count / 2) : 0; lines > 0; lines--) {
    int index = Random::Range(0, count);
    while (!m_PeopleScrollData[size_t(index)].m_PeopleStatusMessage.empty()) index = (index + 1) % count;
    auto& row = m_PeopleScrollData[size_t(index)];
    const std::string line = CharacterMessageDatabase::Instance().GetMessage(*row.m_Person);
    if (!line.empty()) row.m_PeopleStatusMessage = '"' + line + '"';
  }
}

// ---- the frame ----

void MenuLayerHUDCampStatus::Process() {
  MenuLayerSlideOutMenu::Process();
  if (!HasFocus()) return;
  SteerCamera();
  HandleMenuEvent();
}

void MenuLayerHUDCampStatus::SteerCamera() {
  CameraController* camera = CameraController::GetInstance();
  if (!camera) return;
  if (m_Tab == eCamp) m_FollowPerson = nullptr;
  camera->SuppressAutoScroll(true);  // the selected building need not be the one to show

  const Building* building = m_Tab == eCamp ? CampFire::GetInstance() : m_InstigatingBuilding.Get();
  if (!m_FollowPerson && !building) return;
  camera->ScrollTowardsWorldPoint(m_FollowPerson ? m_FollowPerson->GetPosition() : building->GetPosition(),
                                  CameraController::GetOffsetBesidePanel(), false);
}

bool MenuLayerHUDCampStatus::OnMenuEvent(int code) {
  constexpr int kRowSlots = 6;
  if (code == eExit) {
    CloseMenu(Page::HUD);
  } else if (code == ePeopleTab || code == eCampTab) {
    SetTab(code == ePeopleTab ? ePeople : eCamp, false);
  } else if (code >= eFollowPerson0 && code < eFollowPerson0 + kRowSlots) {
    if (const auto person = GetPersonInSlot(code - eFollowPerson0)) m_FollowPerson = person->GetAICharacter();
  } else if (code >= eRenamePerson0 && code < eRenamePerson0 + kRowSlots) {
    if (const auto person = GetPersonInSlot(code - eRenamePerson0)) MenuLayerCharacterNamePopup::ShowPopup(person);
  } else if (code == eAddSettler) {
    startPage(Page::GetPeople);
  } else {
    return false;
  }
  return true;
}

PeopleManager::PersonPtr MenuLayerHUDCampStatus::GetPersonInSlot(int slot) const {
  if (m_Tab != ePeople || !m_PeopleScrollPanel) return nullptr;
  const auto index = size_t(m_PeopleScrollPanel->GetVirtualIndex(slot));
  return index < m_PeopleScrollData.size() ? m_PeopleScrollData[index].m_Person : nullptr;
}
