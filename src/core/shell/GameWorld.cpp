// How the village is loaded, and what it does in each frame.
#include "core/shell/GameWorld.h"

#include <algorithm>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/Menus/MenuVars.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/CloudDatabaseManager.h"
#include "core/shell/GameWorldGrid.h"
#include "core/shell/PlayerProfile.h"
#include "core/shell/SaveMonitor.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/base/Random.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Resources.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "presentation/camera/CameraController.h"
#include "presentation/camera/LODManager.h"
#include "quests/QuestManager.h"
#include "quests/rewards/AchievementManager.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "quests/tutorial/QuestTypeTutorialControls.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/popups/PopupData.h"
#include "services/adverts/AdvertisingManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "services/purchases/IAPManager.h"
#include "villagers/characters/AIManager.h"
#include "villagers/fishing/BoatHouse.h"
#include "villagers/jobs/ScavengeManager.h"
#include "world/Building.h"
#include "world/DynamicWallManager.h"
#include "world/ObstacleManager.h"
#include "world/WeatherManager.h"

// Set in OnCreate, so GetInstance returns null before there is a village and callers have to check
// for that.
static Ref<GameWorld> s_World;
GameWorld* GameWorld::GetInstance() { return s_World.Get(); }

// The managers exist from construction on, so loading stages and getters can use them without null
// checks.
GameWorld::GameWorld()
    : m_PeopleManager(std::make_unique<PeopleManager>()),
      m_ObstacleManager(std::make_unique<ObstacleManager>()),
      m_AIManager(std::make_unique<AIManager>()),
      m_ScavengeManager(std::make_unique<ScavengeManager>()) {}
// Defined here, where the managers' types are complete, as unique_ptr needs them to be for
// deletion.
GameWorld::~GameWorld() = default;

void GameWorld::OnCreate() {
  s_World = this;
  m_DebugGrid = std::make_unique<GameWorldGrid>(GetObject());
}

void GameWorld::OnDestroy() { m_DebugGrid = nullptr; }

// ---- loading, one stage per frame ----

bool GameWorld::ProcessLoading() {
  // Returns a reference into m_LoadingJSON, so it is valid until FinishLoading clears that
  // document.
  const auto section = [this](const char* name) -> const Json& {
    return SaveGameFormat::GetProperty(m_LoadingJSON, name);
  };
  // For sections that a save may lack: the manager then keeps the state it has.
  const auto readIfPresent = [](const Json& data, auto read) {
    if (!data.IsMissing()) read(data);
  };
  // Relies on the enum listing the stages in the order in which they run. A new stage has to be
  // inserted at its place there as well.
  const auto next = [this](int tasks) {
    m_LoadState = LoadState(m_LoadState + 1);
    MenuLayerLoadScreen::CompleteTasks(tasks);
  };
  // Runs one stage per call. The result is true from eFullyLoaded on, so the frame in which
  // FinishLoading runs still counts as loading.
  switch (m_LoadState) {
    case eNone:
      break;
    case eWaitForLoadScreen:
      // Only these pages contain the load screen.
      if (!isOnPage(Page::HUD) && !isOnPage(Page::Boot) && !isChangingPage()) startPage(Page::HUD);
      // A missing load screen counts as ready, otherwise loading would wait forever. With one, the
      // old village disappears behind it in the next stage.
      if (const auto* loadScreen = MenuLayerLoadScreen::GetInstance(); !loadScreen || loadScreen->IsFullyVisible())
        next(0);
      break;
    case eUnloading:
      UnloadWorld();
      next(0);
      break;
    case eLoadData:
      // Stays in this stage until the document has been read, since the later stages take their
      // sections from it.
      if (ReadWorldDocument()) next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_LOADDATA);
      break;
    case eLoadEconomy:
      readIfPresent(section("Economy"), [](const Json& data) { Economy::Instance().DeSerialize(data); });
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_ECONOMY);
      break;
    case eLoadingPeopleManager:
      // DeSerialize is called here even if the section is missing, as it is for weather,
      // statistics and quests, so these managers must be able to start without saved data.
      m_PeopleManager->DeSerialize(section("PeopleManager"));
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_PEOPLE_MANAGER);
      break;
    case eLoadingObstacleManager:
      readIfPresent(section("Obstacles"), [this](const Json& data) { m_ObstacleManager->DeSerialize(data); });
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_OBSTACLE_MANAGER);
      break;
    case eStreamingInBuildings:
      StreamInBuildings();
      break;
    case eLoadingWeatherManager:
      WeatherManager::Instance().DeSerialize(section("Weather"));  // without one, a season begins today
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_WEATHER_MANAGER);
      break;
    case eLoadingStats:
      StatsManager::Instance().DeSerialize(section("Stats"));
      AdvertisingManager::Instance().DeSerialize(section("Advertising"));
      IAPManager::Instance().DeSerialize(section("Purchases"));
      DailyRewardsManager::Instance().DeSerialize(section("DailyRewards"));
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_STATS_MANAGER);
      break;
    case eLoadScavengables:
      readIfPresent(section("Scavenge"), [this](const Json& data) { m_ScavengeManager->DeSerialize(data); });
      // Also needed without a saved section, so it stands outside the conditional read.
      m_ScavengeManager->LoadSpawnLocations();
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_SCAVENGE_MANAGER);
      break;
    case eLoadQuests:
      readIfPresent(section("Achievements"),
                    [](const Json& data) { AchievementsDatabase::Instance().DeSerialize(data); });
      QuestManager::Instance().DeSerialize(section("CampQuests"));
      // A season that changed while the game was closed begins in the next step. By now, the statistics that count it
      // and the quests that may wait for it are loaded. The buildings' models, which depend on it, follow.
      WeatherManager::Instance().SetUpdatesEnabled(true);
      QuestManager::Instance().SetUpdatesEnabled(true);
      m_ScavengeManager->RemoveExcessBuildings();  // the limit depends on the completed lessons
      next(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_QUESTS_MANAGER);
      break;
    case ePostProcessLoad:
      // Stays in this stage as long as the last call still loaded models.
      if (LoadBuildingModels()) break;
      FinishLoading();
      // FinishLoading sets the final state itself, so only the progress is reported here.
      MenuLayerLoadScreen::CompleteTasks(GameConfig::LOADING_NUM_TASKS_GAMEWORLD_POST_PROCESS);
      break;
    case eFullyLoaded:
      return true;
  }
  return false;
}

void GameWorld::StreamInBuildings() {
  const Json& buildings = SaveGameFormat::GetProperty(m_LoadingJSON, "Buildings");
  // Anything but an array counts as no buildings, and the stage then ends in a single call.
  const int count = buildings.IsArray() ? int(buildings.Size()) : 0;
  constexpr int kCounted = GameConfig::LOADING_NUM_TASKS_GAMEWORLD_MAX_BUILDINGS;
  constexpr int kTasks = GameConfig::LOADING_NUM_TASKS_GAMEWORLD_BUILDING;
  // The position is kept in a field, so each frame continues where the last one stopped.
  for (int i = 0; i < GameConfig::BUILDINGS_TO_LOAD_PER_FRAME && m_NumJsonBuildingsLoaded < count; i++) {
    const Json& saved = buildings[m_NumJsonBuildingsLoaded];
    // A record that cannot be spawned is logged and kept in m_UnspawnedBuildings instead of being
    // dropped. Entries that are not even objects are skipped without a message.
    if (!LoadBuildingFromJSON(saved) && saved.IsObject()) {
      logError("The saved building \"" + SaveGameFormat::GetProperty(saved, "DatabaseID").AsText() +
               "\" cannot be spawned");
      m_UnspawnedBuildings.push_back(saved);
    }
    // Progress is reported per building up to a limit, because the bar's total was fixed before
    // the number of buildings was known.
    if (++m_NumJsonBuildingsLoaded < kCounted) MenuLayerLoadScreen::CompleteTasks(kTasks);
  }
  if (m_NumJsonBuildingsLoaded < count) return;
  // A small village hands in the rest at once. If the limit were 100, then 40 buildings would
  // report 40 times and this call would add the other 60.
  if (count < kCounted) MenuLayerLoadScreen::CompleteTasks(kTasks * (kCounted - count));
  m_LoadState = eLoadingWeatherManager;
}

// Models depend on the season, which is loaded after the buildings. Loading all of them in one frame would freeze the
// load screen.
bool GameWorld::LoadBuildingModels() {
  constexpr int kPerFrame = 12;
  // The result tells whether this call loaded anything, so one last call that finds nothing ends
  // the stage. Thirty buildings take 12, 12, 6 and 0. RefreshAssets has to clear NeedsNewAssets,
  // or the stage would go on without end.
  int loaded = 0;
  for (const auto& building : GetAllBuildings())
    if (loaded < kPerFrame && building && building->NeedsNewAssets()) {
      building->RefreshAssets();
      loaded++;
    }
  return loaded > 0;
}

void GameWorld::FinishLoading() {
  // A reset waits until all stages are done, as they would load the saved progress over it.
  if (m_IsPerformingReset) ResetAllProgress();
  m_IsPerformingReset = false;
  AudioManager::Instance().PlayDelayedSX("SFX_Cockerel", Random::Range(0.5f, 5.f), 1);
  AudioManager::Instance().PlayMusic("MUSIC_Intro", 0.9f, false);
  // Below level 2 the player is neither signed in to achievements nor prepared for the
  // notification popup.
  if (Economy::Instance().XpLevelTruncated() >= 2) {
    AchievementManager::Instance().Authenticate();
    PlayerProfile::Instance().SetShouldProcessNotificationPopup(true);
  }
  // No stage reads the document any more, so its memory can go before the other unused resources
  // are released.
  m_LoadingJSON = {};
  Resources::ReleaseUnused();
  Analytics::Instance().RecordEvent(AnalyticsEvent("gameWorldLoaded"));
  m_LoadState = eFullyLoaded;
  // Checked after all saved buildings have been spawned, so a boat house from the save is not
  // doubled.
  if (GameConfig::ENABLE_BOAT_HOUSE_AUTO_SPAWN && !FindBuildingByID("BoatHouse"))
    SpawnBuilding("BoatHouse", BoatHouse::s_DefaultPos);
  MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications();
}

// ---- the frame ----

void GameWorld::OnStep() {
  // Marks the derived lists as outdated once per frame; the first getter or PollWorldState call
  // then rebuilds them. This comes before the loading, because LoadBuildingModels uses such a
  // getter.
  m_WorldStatePollDirty = true;
  // Nothing below runs before the village is complete, so popups, saving and managers do not see a
  // half-loaded state.
  if (!ProcessLoading()) return;
  const float delta = Clock::GetDelta();
  SaveMonitor::Instance().Process();  // before the other popups, since it explains why the village looks different
  PlayerProfile& profile = PlayerProfile::Instance();
  profile.ProcessIAPWarning();
  profile.ProcessSeasonalMessages();
  profile.ProcessRateApp();
  profile.ProcessNotificationRegistration();
  StepSaving(delta);
  StepManagers();
  // Makes sure that the lists are rebuilt in this frame even if no getter was called, since the
  // population cap and the culling depend on it.
  PollWorldState();
  StepSoakTest(delta);
  CheckVersion();
}

// Unlike OnStep, this is not held back while the village loads.
void GameWorld::OnLateStep() { m_AIManager->LateProcess(); }

void GameWorld::StepManagers() {
  m_AIManager->Process();
  MenuLayerScavengePopup::ShowWaitingReward();
  m_ObstacleManager->Process();
  m_ScavengeManager->Process();
  DynamicWallManager::Instance().Process();
  m_PeopleManager->ProcessUnclaimedPeople();
  Economy::Instance().ProcessUnclaimedPurchases();
  Economy::Instance().Process();
}

// ---- building lists ----

// Hides models outside the screen, with a margin that equals twelve units of ground at the centre of the screen.
class ScreenCulling {
 public:
  explicit ScreenCulling(const GameWorld& world) {
    const CameraController* controller = CameraController::GetInstance();
    // A null camera means that culling is off. Apply then leaves each building as it is.
    m_camera = controller && LODManager::Instance().DoGameObjectScreenCulling() ? controller->GetCamera() : nullptr;
    if (!m_camera) return;
    const Vector3 centre =
        world.GetTerrainPosUnderTouch({float(Drawing::GetWidth()) / 2, float(Drawing::GetHeight()) / 2});
    // Projects two ground points that are twelve units apart and takes their distance on the
    // screen. The margin therefore follows the zoom: the closer the camera, the larger the share
    // of the screen it covers.
    m_margin = distance(m_camera->WorldToViewport(centre), m_camera->WorldToViewport(centre + Vector3(0, 0, 12)));
  }
  void Apply(Building& building) const {
    if (!m_camera) return;
    const Vector3 position = m_camera->WorldToViewport(building.GetPosition());
    // Viewport coordinates run from 0 to 1 across the screen. With a margin of 0.1, a building at
    // 1.05 is still shown and one at 1.2 is hidden.
    const auto isVisible = [this](float coordinate) { return coordinate >= -m_margin && coordinate <= 1 + m_margin; };
    building.ShowRanderAsset(isVisible(position.x) && isVisible(position.y));
  }

 private:
  const Camera* m_camera;
  float m_margin = 0;
};

// Rebuilds the lists derived from m_AllBuildings, the dragged building, the population cap and the
// visibility of models in one pass, at most once per frame unless something else marks them
// outdated.
void GameWorld::PollWorldState() {
  if (!m_WorldStatePollDirty) return;
  // Cleared before the loop, so a listener that calls one of the getters meanwhile does not start
  // a second rebuild. It sees lists that are still being filled.
  m_WorldStatePollDirty = false;
  const ScreenCulling culling(*this);
  m_InProgressBuildings.clear();
  m_HarvestableBuildings.clear();
  m_DamageableBuildings.clear();
  m_DraggingBuilding = {};
  int popCap = 0;
  for (size_t i = 0; i < m_AllBuildings.size(); i++) {  // by index, since listeners may spawn and remove buildings
    Building* const building = m_AllBuildings[i].Get();
    if (!building) continue;
    // The first dragged building found is the one that counts.
    if (!m_DraggingBuilding && building->IsBeingDragged()) {
      m_DraggingBuilding = building;
      EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_PICKEDUP);
      // A listener may have removed the building, which must then not enter the lists.
      if (!building->IsAlive()) continue;
    }
    // The tests are independent, so one building can be in several lists at once.
    if (building->HasInProgressAction()) m_InProgressBuildings.push_back(building);
    if (building->HasHarvestAction()) m_HarvestableBuildings.push_back(building);
    if (!building->IsInvicible()) m_DamageableBuildings.push_back(building);
    popCap += building->GetPopCap();
    culling.Apply(*building);
  }
  // The cap is summed up anew each time, so removed buildings drop out without any bookkeeping.
  m_PeopleManager->SetPopCap(popCap);
}

// This list is not rebuilt by the poll and may contain empty references, which callers have to
// skip.
const GameWorld::Buildings& GameWorld::GetAllBuildings() {
  PollWorldState();
  return m_AllBuildings;
}
// The reference leads to a list that the next rebuild clears and refills, so copy it to keep the
// contents. The two getters below behave the same.
const GameWorld::Buildings& GameWorld::GetInProgressBuildings() {
  PollWorldState();
  return m_InProgressBuildings;
}
const GameWorld::Buildings& GameWorld::GetHarvestableBuildings() {
  PollWorldState();
  return m_HarvestableBuildings;
}
const GameWorld::Buildings& GameWorld::GetDamageableBuildings() {
  PollWorldState();
  return m_DamageableBuildings;
}

// Searches m_AllBuildings directly and needs no poll, since that list is the source of the others.
// The result is a copy that stays unchanged when the lists are rebuilt.
GameWorld::Buildings GameWorld::GetAllBuildingsOfType(std::string_view databaseId) const {
  Buildings found;
  for (const Ref<Building>& building : m_AllBuildings)
    if (building && building->GetDatabaseID() == databaseId) found.push_back(building);
  return found;
}

// The first match in list order wins, and the result is null if there is none.
Building* GameWorld::FindBuildingByID(std::string_view id) const {
  for (const Ref<Building>& building : m_AllBuildings)
    if (building && building->GetDatabaseID() == id) return building.Get();
  return nullptr;
}

// ---- selection ----

void GameWorld::SelectBuilding(const Ref<Building>& building, bool triggerMenu) {
  // An invalid or blocked request leaves the present selection untouched.
  if (!building || !building->CanBeSelected() || QuestTypeTutorialControls::s_BlockBuildingSelection) return;
  const Ref<Building> selected = building;  // a copy, since the argument may alias our own field
  // Selecting the building that is already selected also passes through here: it is deselected and
  // then selected again.
  if (m_SelectedBuilding) m_SelectedBuilding->SetSelected(false, true);
  m_SelectedBuilding = selected;
  selected->SetSelected(true, triggerMenu);
  // Sent last, so listeners already find the new selection in place.
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_ID_SELECT_BUILDING, Ref<Component>(selected));
}

void GameWorld::CancelCurrentSelection() {
  // Sent first, in contrast to SelectBuilding, so listeners can still read the selection that is
  // about to end.
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_ID_CLEAR_SELECTION);
  if (m_SelectedBuilding) m_SelectedBuilding->SetSelected(false, true);
  m_SelectedBuilding = {};
}

void GameWorld::OnCameraTapBuilding(const Ref<Building>& building) {
  if (building && !QuestManager::Instance().IsNonInteractiveMode()) SelectBuilding(building, true);
}

// ---- the offer to update the program ----

void GameWorld::CheckVersion() {
  if (m_VersionCheckDone) return;
  if (CloudDatabaseManager::Instance().IsNewVersionAvailable()) {
    // The flag stays unset while a popup would disturb, so the question is tried again in the next
    // frame. Once it was queued, or no new version was found, the check is over.
    if (!PlayerProfile::Instance().IsSafeToShowPopup()) return;
    const auto update = [this](const PopupData& data) { GoToAppUpdate(data); };
    queueQuestion("NewUpdateTitle", "NewUpdatePopup", {{"No"}, {"Yes", update, PopupData::kGreenButton}});
  }
  m_VersionCheckDone = true;
}

void GameWorld::GoToAppUpdate(const PopupData&) { PlayerProfile::Instance().OpenAppPage(); }
void GameWorld::GenericPopupCallback(const PopupData&) { Kiv::Debug::Log("GenericPopupCallback invoked"); }

// ---- soak test ----

void GameWorld::StepSoakTest(float delta) {
  // The test pauses while the debug menu is open, so somebody can switch it off there. IsInstanced
  // comes first, so Instance is not called without a menu.
  if (!GameCheats::SOAK_TEST || (Kiv::DebugMenu::IsInstanced() && Kiv::DebugMenu::Instance().IsOpen())) return;
  MenuRoot* menus = MenuRoot::Instance();
  // Time runs five times as fast on the HUD page: the pause of 1 takes 0.2 seconds there and a
  // full second elsewhere. It stands still while menus change.
  if (!menus || !menus->IsChangingMenu()) m_SoakTestTimer -= isOnPage(Page::HUD) ? delta * 5 : delta;
  if (m_SoakTestTimer >= 0) return;
  m_SoakTestTimer = 1;
  // Each selection is undone by the next action. The stage does not advance then, so selecting and
  // cancelling alternate.
  if (m_SelectedBuilding) {
    CancelCurrentSelection();
    return;
  }
  const auto selectOneOf = [this](const Buildings& buildings) {
    if (buildings.empty()) return;
    // This needs Random::Range to exclude its upper bound, as an index equal to the size would be
    // past the end.
    const Ref<Building> building = buildings[size_t(Random::Range(0, int(buildings.size())))];
    if (building && building->CanBeSelected()) SelectBuilding(building, true);
  };
  // Stages 0 to 9 pick buildings in progress, 10 to 19 harvestable ones, 20 to 29 damageable ones
  // and 30 to 39 any building. Stages 40 to 49 open and close the build menu. The lists are used
  // without a getter because OnStep has polled them just before.
  const int stage = m_SoakTestStage++;
  if (stage < 10)
    selectOneOf(m_InProgressBuildings);
  else if (stage < 20)
    selectOneOf(m_HarvestableBuildings);
  else if (stage < 30)
    selectOneOf(m_DamageableBuildings);
  else if (stage < 40 || stage >= 50)
    selectOneOf(m_AllBuildings);
  else
    postMenuEvent(MenuLayerHUDBuildMenu::IsOpen() ? MenuLayerHUDBuildMenu::eClose : MenuLayerHUDBuildMenu::eOpen);
  // Stage 50 picks from all buildings once more, and the next round then begins at stage 1.
  if (stage >= 50) m_SoakTestStage = 1;
}
