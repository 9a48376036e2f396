/*
 * Keeps the flames lit and in place, leads the player to the quest board or camp status, and
 * starts or ends a gathering. On each step OnStep works out whether the weather permits gathering
 * and stores the answer, which AddContextButtons later reads to offer one of two buttons.
 * OnContextButton turns the pressed button into the flag that IsGathering reports. The flames are
 * placed again whenever the effect is created or its offset or the building's rotation is set.
 */
#include "world/CampFire.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/StatsManager.h"
#include "engine/objects/Scenes.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/WeatherManager.h"

static constexpr const char *GATHER_AT_FIRE_TITLE = "GatherAtFire", *RETURN_TO_WORK_TITLE = "ReturnToWork";

Ref<CampFire> CampFire::s_Instance;
CampFire* CampFire::GetInstance() { return s_Instance.Get(); }
bool CampFire::IsGathering() { return s_Instance && s_Instance->IsGatherAtFireEnabled(); }

void CampFire::OnStart() {
  // Must come before the assignment, while GetInstance still returns the previous camp fire.
  WarnOfAnother(GetInstance(), "camp fires");
  s_Instance = this;
  Building::OnStart();
  m_CampFireVFX = Scenes::Instantiate("Prefabs/Effects/CampFire/CampFireVFX", &GetObject());
  // Needed in case the properties were read before the effect existed, when PlaceFlames had
  // nothing to move.
  PlaceFlames();
}

void CampFire::OnStep() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || !world->IsFullyLoaded()) return;
  Building::OnStep();
  ProcessGathering();
  const bool burns = !IsInBuildOrUpgradeState();
  // The effect is touched only on a change. The flag starts as true, so a fire that begins under
  // construction is switched off here.
  if (!m_CampFireVFX || burns == m_CampFireEnabled) return;
  m_CampFireVFX->SetActive(burns);
  m_CampFireEnabled = burns;
}

// ---- flames ----

void CampFire::ExtractDBProperties() {
  Building::ExtractDBProperties();
  m_CampFirePos = {GetDatabaseObjectProperty("FirePosX").AsFloat(), 0.1f,
                   GetDatabaseObjectProperty("FirePosZ").AsFloat()};
  PlaceFlames();
  StatsManager::Instance().SetStat("BuildCampFire", float(GetLevel()));
}

// The position of the flames turns with the model.
void CampFire::PlaceFlames() {
  // At rotation 180 the sum is a full turn and the offset applies as stored; at 0 its x and z
  // change sign. The height stays the same.
  if (m_CampFireVFX) m_CampFireVFX->SetLocalPosition(rotate(fromEuler(0, GetAssetRotation() + 180, 0), m_CampFirePos));
}

void CampFire::SetAssetRotation(float y) {
  Building::SetAssetRotation(y);
  PlaceFlames();
}

void CampFire::OnBuildingMoved() {
  Building::OnBuildingMoved();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_CAMP_FIRE_MOVED);
}

bool CampFire::Harvest() {
  Building::Harvest();
  return true;
}

// ---- gathering ----

// The player can gather the villagers only during a storm. When it ends, they go back to work.
void CampFire::ProcessGathering() {
  const WeatherManager& weather = WeatherManager::Instance();
  // The weather is dereferenced only once an event is known to be active.
  const bool isStorm = weather.IsWeatherEventActive() && weather.GetCurrentWeather()->m_AllowsGathering;
  // SetGatherAtFire also clears m_WasCalledByPlayer, so this happens once per gathering.
  if (m_WasCalledByPlayer && !isStorm) SetGatherAtFire(false);
  m_GatherAtFireAllowed = isStorm;
}

static void recordGathering(const char* what) {
  const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather();
  AnalyticsEvent event(what);
  event.SetParameter("weatherCondition", weather ? weather->m_ID : "");
  Analytics::Instance().RecordEvent(event);
}

// ---- selection and context menu ----

void CampFire::ShowWhenSelected() {
  if (!ShowRepairMenu(false, "") && IsNotBeingBuilt() && !isOnPage(Page::CampStatus) &&
      QuestManager::Instance().GetElementVisibility(UIElement::eHUD_QuestBoard))
    startPage(Page::Quests);
}

void CampFire::AddContextButtons(std::vector<ContextButton>& buttons) {
  // While the menu is changing, even the base class's buttons are left out.
  if (const MenuRoot* menus = MenuRoot::Instance(); menus && menus->IsChangingMenu()) return;
  Building::AddContextButtons(buttons);
  if (!IsNotBeingBuilt()) return;
  const QuestManager& quests = QuestManager::Instance();
  if (quests.GetElementVisibility(UIElement::eContext_CampFireInfo) ||
      quests.GetElementVisibility(UIElement::eHUD_People)) {
    // Each page offers the way to the other; elsewhere neither button appears.
    if (isOnPage(Page::Quests) || isOnPage(Page::Upgrade))
      buttons.emplace_back("CampStatus", ContextButton::Icon::Info, true);
    else if (isOnPage(Page::CampStatus))
      buttons.emplace_back("QuestBoard", ContextButton::Icon::Quests, true);
  }
  if (!m_GatherAtFireAllowed) return;
  if (m_GatherAtFireDesired)
    buttons.emplace_back(RETURN_TO_WORK_TITLE, "HUDIcon_ReturnToWork.png", true);
  else
    buttons.emplace_back(GATHER_AT_FIRE_TITLE, "HUDIcon_GatherAtFire.png", true);
}

void CampFire::OnContextButton(const ContextButton& button) {
  Building::OnContextButton(button);
  if (button.m_ID == "CampStatus") {
    MenuLayerHUDCampStatus::OpenMenu(MenuLayerHUDCampStatus::eCamp);
  } else if (button.m_ID == "QuestBoard") {
    startPage(Page::Quests);
  } else if (button.m_ID == GATHER_AT_FIRE_TITLE) {
    SetGatherAtFire(true);
    // Has to follow SetGatherAtFire, which resets this flag; in the reverse order the gathering
    // would outlast the storm.
    m_WasCalledByPlayer = true;
    recordGathering("gatherCamp");
  } else if (button.m_ID == RETURN_TO_WORK_TITLE) {
    SetGatherAtFire(false);
    recordGathering("disperseCamp");
  }
}
