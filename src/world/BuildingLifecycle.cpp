// How a building is placed, built, upgraded, moved and removed.
#include <algorithm>
#include <cmath>
#include <utility>

#include "Kiv/Menus/MenuControllers.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameCheats.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/input/InputUtils.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/PeopleManager.h"
#include "economy/SaleRefund.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/sound/AudioSource.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "hud/overlay/MenuLayerHUDProgressIndicators.h"
#include "presentation/camera/CameraController.h"
#include "quests/StoryDatabase.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "villagers/characters/AIManager.h"
#include "world/Building.h"
#include "world/CampFire.h"
#include "world/PlotMarker.h"

using Indicators = MenuLayerHUDProgressIndicators;

// Shared by all buildings: StartleBirds adds 10 after each miss and returns to 0 once birds have
// flown up.
int Building::s_BirdsRandomBias = 0;

static void showError(const Ref<Building>& building, const std::string& text) {
  Indicators::ShowFloatAwayText(building, text, Indicators::eErrorMessage);
}

// ---- per-frame step ----

void Building::OnStart() {
  // Event registrations end automatically when the building is destroyed.
  EventManager& events = EventManager::Instance();
  events.RegisterForEvent({this, &Building::OnDisableAllRenderEvent},
                          GameEvents::GAME_EVENT_LOD_DISABLE_ALL_BUILDING_RENDERERS);
  events.RegisterForEvent({this, &Building::OnRefreshAssetsEvent}, GameEvents::GAME_EVENT_REFRESH_ALL_BUILDINGS);
  events.RegisterForEvent({this, &Building::OnBuildingMovedEvent}, GameEvents::GAME_EVENT_BUILDING_MOVED);
  // This and the next registration are what connect DamageAllBuildings and RepairAllBuildings to
  // the single buildings; before OnStart, a building misses those events.
  events.RegisterForEvent({this, &Building::OnDamageAllBuildingsEvent}, GameEvents::GAME_EVENT_DAMAGE_ALL_BUILDINGS);
  events.RegisterForEvent({this, &Building::OnRepairAllBuildings}, GameEvents::GAME_EVENT_REPAIR_ALL_BUILDINGS);
  events.RegisterForEvent({this, &Building::OnQueueLocalNotifications},
                          GameEvents::GAME_EVENT_QUEUE_LOCAL_NOTIFICATIONS);
  m_GameWorld = GameWorld::GetInstance();
}

void Building::OnDestroy() {
  DespawnAllAnimals();
  // The label goes back to the indicators, which hand out labels to other buildings too. Clearing
  // the pointer keeps this building from moving a label it no longer holds.
  if (m_Label) Indicators::ReleaseBuildingLabel(m_Label);
  m_Label = nullptr;
}

void Building::OnStep() {
  if (!m_GameWorld) {
    m_GameWorld = GameWorld::GetInstance();
    return;
  }
  // Until the world is fully loaded, no time is counted and no job advances.
  if (!m_GameWorld->IsFullyLoaded()) return;

  // Must come before the time stamp is renewed on the next line, or the absence could no longer be
  // noticed.
  if (GameClock::WasAwaySince(m_LastUpdateTimeCheck)) OnReturnFromIdle();
  m_LastUpdateTimeCheck = GameClock::GetGameTime();
  m_AnimationTimer += Clock::GetDelta();
  if (m_AudioSource) m_AudioSource->SetEnabled(!AudioManager::Instance().IsSFXMuted());

  UpdatePlotMarkers();
  if (IsBeingDragged())
    ProcessPlacement();
  else
    m_CurrentLocationValid = true;
  if (!IsAlive()) return;  // a cancelled placement destroyed it
  ProcessAnimals();
  // Repairs and builds run before m_IsDestroyed is derived from the HP, so a repaired building
  // stops counting as destroyed in the same frame. The automatic upgrade follows the build state,
  // so it can collect an upgrade that was finished a moment earlier.
  ProcessRepair();
  ProcessBuildState();
  ProcessAssetsState();
  ProcessAutoUpgrade();
  m_IsDestroyed = m_HP <= 0 && !m_IsInvicible;
  ProcessScaleAnimations();
  if (m_ShowLabel) ProcessNameLabel();
}

// After an absence the villagers count as having arrived, so work goes on without waiting for them
// to walk over. A gathering clears the flag for the builders again in IsWorkPaused.
void Building::OnReturnFromIdle() { m_SomeoneArrivedToRepair = m_ABuilderHasArrived = true; }

// ---- placement ----

static float snapped(float at, float size) { return std::floor(at) + (int(size) % 2 == 0 ? 0.f : 0.5f); }

// An even size is centred on a grid line and an odd one in the middle of a cell, so that the edges
// fall on grid lines. At 3.7, a size of 2 gives 3 and a size of 3 gives 3.5. The y of the grid
// size applies to the z axis; the height is kept. A size of zero turns snapping off.
Vector3 Building::SnapToGrid(Vector3 position, Vector2 gridSize) {
  if (gridSize == Vector2(0)) return position;
  return {snapped(position.x, gridSize.x), position.y, snapped(position.z, gridSize.y)};
}

bool Building::CheckForGridCollision(Vector3 position, Vector2 gridSize, bool ignoreAutoSell) const {
  if (m_AutoSell && !ignoreAutoSell) return false;
  const Vector3 offset = GetPosition() - position;
  // Two footprints overlap when their centres are closer than half the sum of the sizes on both
  // axes. For sizes 2 and 3 the limit is 2.5; at exactly 2.5 they only touch, which is allowed.
  return std::abs(offset.x) < (gridSize.x + m_GridSize.x) / 2 && std::abs(offset.z) < (gridSize.y + m_GridSize.y) / 2;
}

bool Building::CanBeMoved() const { return GameCheats::CAN_MOVE_ANYTHING || m_CanBeMoved; }
bool Building::CanBePlacedAnywhere() const { return GameCheats::CAN_BUILD_ANYWHERE || m_CanBuildAnywhere; }
bool Building::CanBeSelected() const { return GameCheats::CAN_SELECT_ANYTHING || m_CanBeSelected; }

static const char* placementErrorTag(GameWorld::CanPlaceBuildingResult result) {
  switch (result) {
    case GameWorld::eGroundNotFlat:
      return "cantPlaceBuildingNotFlat";
    case GameWorld::eOutOfBounds:
      return "cantPlaceBuildingOutOfBounds";
    case GameWorld::eOccupiedSpace:
      return "cantPlaceBuildingOccupiedSpace";
    case GameWorld::eUnknown:
      return "cantPlaceBuildingUnknown";
    default:
      return "";
  }
}

// Runs while the player drags the building, whether it is new or being moved.
void Building::ProcessPlacement() {
  CameraController* camera = CameraController::GetInstance();
  // While the purchase waits for an answer, the building must stay where it is, or it could be
  // paid for in one place and end up in another.
  if (m_AwaitingPlacementConfirmation || !camera) return;
  const auto touches = camera->GetTouchData();
  const auto result = m_GameWorld->CanPlaceBuilding(this);
  m_CurrentLocationValid = result == GameWorld::eCanPlace;
  const auto explain = [&] {
    if (!m_CurrentLocationValid)
      Indicators::ShowFloatAwayTextTag(this, placementErrorTag(result), Indicators::eErrorMessage);
  };

  // While a finger is down, the building is carried along. Without a finger, an interrupted drag
  // is cancelled, a valid place is accepted, and an invalid one sends a moved building back or
  // leaves a new one waiting for the next touch.
  if (camera->GetNumTouches() > 0) {
    // The player taps a message or a button, not the island.
    if (MenuControllers::IsTouchClaimed() || (m_PlacedInInvalidLocation && MenuControllers::IsSecondClick())) return;
    if (m_PlacedInInvalidLocation) {
      // A touch on the building resumes the drag; a touch elsewhere on the island cancels the placement.
      if (!touches[0].touchThisFrame || isPopupShown() || !isOnPage(Page::HUD)) return;
      const Vector3 finger = touches[0].position;
      if (camera->RayCastPick({finger.x, finger.y}) != this) {
        explain();
        CancelPlacement();
        return;
      }
      m_PlacedInInvalidLocation = false;
    }
    Drag(touches[0].position + camera->GetBuildingScreenSpaceDragOffset());
  } else if (std::exchange(m_IsInHand, false) && std::ranges::none_of(touches, &TouchData::releaseThisFrame)) {
    CancelPlacement();  // the player has not let go of it: another window took the focus, or the game was minimised
  } else if (m_CurrentLocationValid) {
    // Only a new building has to be paid for. One that already stands just ends its move.
    if (!m_PlacementConfirmed) {
      ConfirmPlacement();
    } else {
      m_BeingMoved = false;
      OnBuildingMoved();
    }
  } else {
    // Reported once per failed drop: m_PlacedInInvalidLocation is set below, so the following
    // frames, in which the building still waits, don't report it again.
    if (!m_PlacementConfirmed && !m_PlacedInInvalidLocation) {
      AnalyticsEvent event("purchaseBuildingFailToPlace");
      event.SetParameter("buildingName", m_DatabaseID);
      Analytics::Instance().RecordEvent(event);
    }
    // This branch runs in every frame while a new building waits in an invalid place; without the
    // test, the message would appear each time.
    if (touches[0].releaseThisFrame) explain();
    if (m_PlacementConfirmed)
      CancelPlacement();
    else
      m_PlacedInInvalidLocation = true;
  }
}

// Moves the building below a screen point. While it is held still, it turns by 90 degrees after a second and then every
// 0.6 seconds.
void Building::Drag(Vector3 screenPoint) {
  TakeInHand();
  const Vector3 ground = m_GameWorld->GetTerrainPosUnderTouch({screenPoint.x, screenPoint.y});
  const Vector3 position = SnapToGrid(ground, m_GridSize);
  GetObject().SetPosition(position);
  // The positions compared are already snapped, so with a grid size a trembling finger within one
  // cell does not restart the wait for the rotation.
  if (position != m_LastDragPos) m_RotationTimer = 1;
  m_RotationTimer -= Clock::GetDelta();
  if (m_RotationTimer <= 0) {
    const float turned = m_AssetRotationY + 90;
    // Keeps the angle below 360: 270 + 90 becomes 0.
    SetAssetRotation(turned >= 360 ? turned - 360 : turned);
    m_RotationTimer = 0.6f;
  }
  m_LastDragPos = position;
}

// Checks the requirements of a new building and asks for payment. The flag set first makes
// ProcessPlacement stand still until OnBuildConfirmed or CancelPlacement clears it.
void Building::ConfirmPlacement() {
  m_AwaitingPlacementConfirmation = true;
  const EconomyLevelData* row = GetEconomyDataForLevel(m_Level);
  m_PlacementFailureReason = {};
  // A lack of resources is no reason to refuse yet, as SpendResources deals with it below. The
  // reason stays in m_PlacementFailureReason, where OnBuildCanceled looks it up.
  if (!TechTree::Instance().IsBuildingAvailbleForPurchase(row, m_PlacementFailureReason) &&
      m_PlacementFailureReason.GetReason() != TechTree::PreReqFailure::eNotEnoughResource) {
    showError(this, m_PlacementFailureReason.GetExplanation());
    CancelPlacement();
    return;
  }
  // Shared, because the callback still needs the cost for its report after this method has
  // returned. With the cheat or without a row, nothing is filled in.
  auto cost = std::make_shared<ResourceBundle>();
  if (!GameCheats::BUILD_MENU_IS_FREE && row) cost->PopulateFromEconomy(*row, true);
  // The callbacks may run at once or after the player has answered a popup, when the building may no longer exist.
  Economy::Instance().SpendResources(
      cost,
      [self = Ref<Building>(this), cost] {
        if (!self) return;
        self->OnBuildConfirmed();
        self->RecordBuildStarted(*cost);
      },
      [self = Ref<Building>(this)] {
        if (self) self->OnBuildCanceled();
      });
  if (m_PlacementConfirmed) OnBuildingMoved();
  SaveDataDirty();
  MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications();
}

void Building::OnBuildConfirmed() {
  if (!m_GameWorld) m_GameWorld = GameWorld::GetInstance();
  // From here on, CancelPlacement no longer removes the building, and OnBuildingMovedEvent may
  // sell it if it is an auto-sell decoration.
  m_PlacementConfirmed = true;
  m_AwaitingPlacementConfirmation = m_PlacedInInvalidLocation = false;
  TriggerScalePop();
  // Announces the new building to the others, so that small decorations beneath it are sold.
  OnBuildingMoved();
  StartBuild();
  const EconomyLevelData* row = GetEconomyDataForLevel(1);
  if (!GameCheats::BUILD_MENU_IS_FREE && row && m_GameWorld) {
    AddBuilders(row->m_BuildCostPeople, Person::eBuildOrUpgrade);
    m_ABuilderHasArrived = false;
  }
  // Must follow the reset above: a building that needs no builder on site starts to count its time
  // at once.
  if (!RequireABuilderToArrive()) m_ABuilderHasArrived = true;
  if (MenuLayerHUDBuildMenu* menu = MenuLayerHUDBuildMenu::GetInstance(); menu && ShouldReOpenBuildMenuOnPurchase())
    menu->Show();
  MenuLayerHUDBuildMenu::RequestRefreshCanBeBuiltNotifications();
  SaveDataDirty();
}

void Building::RecordBuildStarted(const ResourceBundle& cost) {
  AnalyticsEvent event("buildStarted");
  event.AddResources(cost);
  event.SetParameter("buildingLevel", 1);
  event.SetParameter("buildingName", m_DatabaseID);
  event.SetParameter("xLocation", toInt(GetPosition().x));
  event.SetParameter("yLocation", toInt(GetPosition().y));
  event.SetParameter("grindCurrencyCost", cost.m_Coins);
  // GetBuildTimeLeft returns 0 outside the building state, so this report has to come after
  // OnBuildConfirmed, which calls StartBuild.
  event.SetParameter("timeToComplete", GetBuildTimeLeft());
  Analytics::Instance().RecordEvent(event);
}

void Building::OnBuildCanceled() {
  if (m_PlacementFailureReason.GetReason() != TechTree::PreReqFailure::eNotEnoughResource)
    showError(this, m_PlacementFailureReason.GetExplanation());
  CancelPlacement();
  SaveDataDirty();
}

// A building that was never confirmed is removed from the world, while a moved one returns to
// where the drag began. Since the first case can destroy the building, OnStep checks IsAlive after
// the placement.
void Building::CancelPlacement() {
  m_AwaitingPlacementConfirmation = false;
  if (!m_PlacementConfirmed) {
    if (GameWorld* world = GameWorld::GetInstance()) world->RemoveBuilding(this);
  } else if (m_BeingMoved) {
    m_BeingMoved = false;
    GetObject().SetPosition(m_PreMovePosition);
  }
  SaveDataDirty();
}

// ---- moving ----

void Building::StartMoveDrag() {
  m_BeingMoved = true;
  // Needed by CancelPlacement to put the building back, and by the report in OnBuildingMoved as
  // the old location.
  m_PreMovePosition = GetPosition();
  AudioManager::Instance().PlaySFX("SFX_Pickup", 1, false);
}

void Building::OnBuildingMoved() {
  if (m_WasPlacedByPlayer) AudioManager::Instance().PlaySFX("SFX_Putdown", 1, false);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_MOVED, Ref<Component>(this));
  m_AIVisitMarkersFree.clear();
  SaveDataDirty();

  AnalyticsEvent event("structureMoved");
  event.SetParameter("buildingName", m_DatabaseID);
  event.SetParameter("xLocation", toInt(GetPosition().x));
  event.SetParameter("yLocation", toInt(GetPosition().y));
  event.SetParameter("oldXLocation", toInt(m_PreMovePosition.x));
  event.SetParameter("oldYLocation", toInt(m_PreMovePosition.y));
  Analytics::Instance().RecordEvent(event);
}

void Building::OnBuildingMovedEvent(const EventData& data) {
  // Small decorations are sold automatically when another building is placed over them.
  const Building* moved = eventObject<Building>(data);
  // A decoration that is itself still being placed is not sold. The moved building does the
  // collision test with its own footprint, and since auto-sell buildings report no collision here,
  // one decoration never pushes out another.
  if (moved && moved != this && m_AutoSell && m_PlacementConfirmed &&
      moved->CheckForGridCollision(GetPosition(), m_GridSize, false))
    SellBuilding();
}

// ---- jobs ----

void Building::AddBuilders(int count, Person::BuildingAllocationReason reason) {
  if (!m_GameWorld) m_GameWorld = GameWorld::GetInstance();
  if (!m_GameWorld) return;
  const People builders = m_GameWorld->GetPeopleManager().AllocatePeople(count, this, reason);
  // New builders join those already there, so a crew that should be replaced must be released
  // first, as StartRemoval does.
  m_Builders.insert(m_Builders.end(), builders.begin(), builders.end());
}

void Building::ReleaseBuilders() {
  for (const PersonPtr& builder : m_Builders) builder->DeAllocate();
  m_Builders.clear();
}

void Building::StartBuild() {
  m_BuildState = eBuildState_Building;
  m_AwaitingPlacementConfirmation = false;
  if (m_WasPlacedByPlayer) StatsManager::Instance().AddToStat(StatsManager::StatID_BuildingPurchased, 1);
  m_LastBuildUpdateTime = GameClock::GetGameTime();
  m_BuildStateTimeElapsed = 0;
  TechTree::Instance().OnCreateBuilding(m_DatabaseID);
  SetLevel(1);
  m_AssetsInvalid = true;
  // CompleteBuild raises the level to this target, so each job that ends there has to set it at
  // its start.
  m_BuildTargetLevel = 1;
  SaveDataDirty();
}

void Building::StartUpgrade() {
  const EconomyLevelData* row = GetEconomyDataForLevel(m_Level + 1);
  // Without a row for the next level there is nothing to upgrade to. This is also what ends a
  // chain of automatic upgrades.
  if (!row) return;
  m_BuildState = eBuildState_Upgrading;
  m_LastBuildUpdateTime = GameClock::GetGameTime();
  m_BuildStateTimeElapsed = 0;
  // Only the target changes now; m_Level keeps its old value until CompleteBuild.
  m_BuildTargetLevel = m_Level + 1;
  m_AssetsInvalid = true;
  m_ABuilderHasArrived = false;
  AddBuilders(row->m_BuildCostPeople, Person::eBuildOrUpgrade);
  SaveDataDirty();
}

// Seconds that the running build or upgrade takes.
int Building::GetRequiredBuildTime() {
  // With no time required, ProcessBuildState finishes the job at its next call and collects it at
  // once.
  if (GameCheats::BYPASS_BUILD_TIMES) return 0;
  // The target level decides the time: an upgrade from level 1 to 2 takes the build time of level
  // 2. The present row is used only if the target has none.
  const EconomyLevelData* row = GetEconomyDataBuildTargetLevel();
  if (!row) row = GetEconomyData();
  return row ? row->m_BuildTimeSeconds : 0;
}

int Building::GetBuildTimeLeft() {
  return m_BuildState == eBuildState_Building ? GetRequiredBuildTime() - m_BuildStateTimeElapsed : 0;
}
int Building::GetUpgradeTimeLeft() {
  return m_BuildState == eBuildState_Upgrading ? GetRequiredBuildTime() - m_BuildStateTimeElapsed : 0;
}
int Building::GetPriceOfUpgradeTimeLeft() {
  const int seconds = GetUpgradeTimeLeft();
  return seconds > 0 ? Economy::Instance().ConvertTimeToPremium(seconds) : 0;
}
int Building::GetRemovalTimeLeft() {
  const EconomyLevelData* row = GetEconomyData();
  return m_BuildState == eBuildState_Removing && row ? row->m_RemovalTimeSecs - m_RemoveTimeElaped : 0;
}

// Time away counts as work, even if a gathering was on when the player left.
void Building::CountTime(int64_t& stamp, int& elapsed, bool isPaused) {
  const int64_t now = GameClock::GetGameTime();
  // A negative stamp means that counting has not begun, and a stamp in the future means that the
  // clock was set back. Both start again from now without adding time.
  if (stamp < 0 || stamp > now) stamp = now;
  // The stamp stays as it is until a whole second has passed; otherwise short frames would never
  // add up to one.
  if (now - stamp < 1) return;
  // With 20 seconds done, a stamp of 100 and a time of 130, the result is 50. During a pause it
  // stays at 20, but the stamp still moves on, so paused time is not made up later. Adding as
  // double keeps the sum from overflowing an int.
  if (!isPaused || GameClock::WasAwaySince(stamp)) elapsed = toInt(double(elapsed) + double(now - stamp));
  stamp = now;
}

// Work pauses during a gathering at the camp fire, and then until a builder has reached the building.
bool Building::IsWorkPaused() {
  if (CampFire::IsGathering()) {
    // The builders have to reach the building again after the gathering before work goes on.
    m_ABuilderHasArrived = false;
    return true;
  }
  // Once set, the flag holds until a gathering or a new job clears it, so a builder who steps away
  // does not stop the work. An empty crew counts as arrived, or a job without builders would never
  // advance.
  if (!m_ABuilderHasArrived)
    m_ABuilderHasArrived =
        m_Builders.empty() || std::any_of(m_Builders.begin(), m_Builders.end(),
                                          [](const PersonPtr& builder) { return builder->IsAtAllocatedBuilding(); });
  return !m_ABuilderHasArrived;
}

void Building::ProcessBuildState() {
  switch (m_BuildState) {
    case eBuildState_Building:
    case eBuildState_Upgrading: {
      // The time is compared with the requirement even during a pause, which lets a confirmed
      // speed-up finish the job while no builder is there.
      CountTime(m_LastBuildUpdateTime, m_BuildStateTimeElapsed, IsWorkPaused());
      const int required = GetRequiredBuildTime();
      if (m_BuildStateTimeElapsed < required) break;
      const bool isNew = m_BuildState == eBuildState_Building;
      m_BuildState = isNew ? eBuildState_BuildCompleteWaitingForHarvest : eBuildState_UpgradeCompleteWaitingForHarvest;
      SaveDataDirty();
      if (isNew && required > 0)  // what stands at once, such as a tile of a path, is no news
        AddBuildCompleteAlert();
      else if (!isNew)
        GameAlertManager::Instance().AddAlert("Alert_UpgradeComplete", this);
      // A job that takes no time is collected right away; others wait until Harvest is called by
      // the player's tap or by the automatic upgrade.
      if (required <= 0) Harvest();
      break;
    }
    case eBuildState_Removing: {
      CountTime(m_LastRemoveUpdateTime, m_RemoveTimeElaped, IsWorkPaused());
      const EconomyLevelData* row = GetEconomyData();
      // The cheat, or a missing row, ends the removal at once. The building still stands
      // afterwards and goes only when Harvest is called.
      if (!GameCheats::CAN_REMOVE_ANYTHING && row && m_RemoveTimeElaped < row->m_RemovalTimeSecs) break;
      m_BuildState = eBuildState_RemoveCompleteWaitingForHarvest;
      SaveDataDirty();
      break;
    }
    default:
      break;
  }
}

// Collects a finished upgrade in one frame and starts the next in a later one, until StartUpgrade
// finds no further level.
void Building::ProcessAutoUpgrade() {
  if (!m_ShouldAutoUpgrade) return;
  if (m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest)
    Harvest();
  else if (m_BuildState == eBuildState_Idle)
    StartUpgrade();
}

void Building::AddBuildCompleteAlert() { GameAlertManager::Instance().AddAlert("Alert_BuildComplete", this); }

bool Building::HasFinishedAction() const {
  return m_BuildState == eBuildState_BuildCompleteWaitingForHarvest ||
         m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest ||
         m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest;
}
bool Building::HasHarvestAction() const { return Building::HasFinishedAction(); }

// An automatic upgrade does not count, so it neither blocks a removal nor offers a speed-up.
bool Building::HasInProgressAction() const {
  return m_BuildState == eBuildState_Building || m_BuildState == eBuildState_Removing ||
         (m_BuildState == eBuildState_Upgrading && !m_ShouldAutoUpgrade) || m_IsBeingRepaired;
}

bool Building::Harvest() {
  SaveDataDirty();
  // Naming the class in the call selects this version even if a derived class has its own, so only
  // the jobs known here are collected. The result is false when there was nothing to collect.
  if (!Building::HasFinishedAction()) return false;
  if (m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest) {
    RemoveBuilding();
  } else {
    TriggerScalePop();
    CompleteBuild();
  }
  return true;
}

void Building::CompleteBuild() {
  int xp = 0;
  if (m_WasPlacedByPlayer) {
    TriggerPlacementVFX();
    // The state tells a new building from an upgrade, so this has to happen before it is set to
    // idle below. Buildings that the player did not place bring neither XP nor statistics.
    if (m_BuildState == eBuildState_BuildCompleteWaitingForHarvest)
      EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_COMPLETE, m_DatabaseID);
    else if (m_BuildState == eBuildState_Upgrading || m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest)
      StatsManager::Instance().AddToStat(StatsManager::StatID_UpgradeComplete, 1, this);
    StatsManager::Instance().OnWellBeingEvent(StatsManager::eBuildingUpgradeComplete);
    xp = Economy::Instance().AwardXpForBuilding(this);
  }
  m_AssetsInvalid = true;
  m_BuildState = eBuildState_Idle;
  m_Level = std::max(m_Level, m_BuildTargetLevel);  // the level may have been raised meanwhile
  ApplyLevel();
  // Told after the level was raised, so that both databases receive the new level.
  TechTree::Instance().OnBuildingSetLevel(m_DatabaseID, m_Level);
  StoryDatabase::Instance().OnBuildingComplete(m_DatabaseID, m_Level);
  ReleaseBuilders();
  // A finished build or upgrade leaves the building at full HP and ends a repair that is still
  // running.
  CompleteRepair();
  SaveDataDirty();

  AnalyticsEvent event("buildFinished");
  event.SetParameter("buildingLevel", m_Level);
  event.SetParameter("xpReward", xp);
  event.SetParameter("buildingName", m_DatabaseID);
  Analytics::Instance().RecordEvent(event);
}

// ---- removing and selling ----

bool Building::IsRemoveable() {
  if (GameCheats::CAN_REMOVE_ANYTHING) return true;
  const EconomyLevelData* row = GetEconomyData();
  if (!row) return false;
  // A building with a removal tool in its row can be chosen for removal even during a job. Without
  // a tool, it needs a positive m_RemovableAt, no job in progress and no finished removal waiting.
  // Whether the removal may start now is decided by RemovalConditionsMet.
  return !row->m_RemovalTool.empty() || (!HasInProgressAction() && row->m_RemovableAt > 0 &&
                                         m_BuildState != eBuildState_RemoveCompleteWaitingForHarvest);
}

bool Building::RemovalConditionsMet() {
  if (GameCheats::CAN_REMOVE_ANYTHING) return true;
  const EconomyLevelData* row = GetEconomyData();
  if (!row || HasInProgressAction() || m_BuildState == eBuildState_RemoveCompleteWaitingForHarvest) return false;
  const Economy& economy = Economy::Instance();
  // A negative m_RemovableAt asks for no level and an empty tool name for no tool. With
  // m_RemovableAt at 5, an XP level of 5 is enough. If both are given, both must be met.
  return (row->m_RemovableAt < 0 || economy.XpLevel() >= float(row->m_RemovableAt)) &&
         (row->m_RemovalTool.empty() || economy.GetResourceAmount(row->m_RemovalTool) > 0);
}

void Building::StartRemoval() {
  ReleaseBuilders();  // an automatic upgrade may be running
  const EconomyLevelData* row = GetEconomyData();
  // The tool is used up only if the row names a replacement: one is taken and one of the
  // replacement is given. Otherwise the player keeps the tool.
  if (row && !row->m_RemovalToolReplacement.empty()) {
    Economy::Instance().SpendResources(std::make_shared<ResourceBundle>(row->m_RemovalTool, 1));
    Economy::Instance().ModifyResourceAmount(row->m_RemovalToolReplacement, 1, false);
    Indicators::ShowFloatAwayIcon(this, row->m_RemovalTool, -1);
  }
  m_BuildState = eBuildState_Removing;
  // Makes CountTime begin at the first step of the removal, so that no earlier time is counted.
  m_LastRemoveUpdateTime = -1;
  m_RemoveTimeElaped = 0;
  AddBuilders(1, Person::eRemoveBuilding);
  m_ABuilderHasArrived = false;
  SaveDataDirty();

  AnalyticsEvent event("obstacleCleared");
  event.SetParameter("obstacleName", m_DatabaseID);
  event.SetParameter("xLocation", toInt(GetPosition().x));
  event.SetParameter("yLocation", toInt(GetPosition().y));
  // The time left is 0 outside the removing state, so the report is made after the state was set.
  event.SetParameter("timeToComplete", GetRemovalTimeLeft());
  Analytics::Instance().RecordEvent(event);
}

void Building::CancelRemoval() {
  // Too late once the removal is finished. The time already worked is lost, as StartRemoval begins
  // at 0 again, and a tool that was used up is not given back.
  if (m_BuildState != eBuildState_Removing) return;
  m_BuildState = eBuildState_Idle;
  ReleaseBuilders();
  SaveDataDirty();
}

void Building::RemoveBuilding() {
  TriggerPlacementVFX();
  if (GameWorld* world = GameWorld::GetInstance()) world->RemoveBuilding(this);
}

void Building::SellBuilding() {
  // The refund is paid and its text stored before the building is removed. Without a refund, the
  // building goes all the same.
  if (const int refund = getSaleRefund(GetEconomyData()); refund > 0) {
    ResourceBundle coins;
    coins.m_Coins = refund;
    Economy::Instance().AwardResources(coins, false);
    Indicators::CacheAutoSellFloatAwayText(this, refund);
  }
  RemoveBuilding();
}

// ---- speed-ups ----

bool Building::SpeedUpCurrentTask() {
  SaveDataDirty();
  if (!Building::HasInProgressAction()) return false;
  const auto offer = [this](const char* tag, void (Building::*confirm)(), auto timeLeft) {
    // The offer may be answered much later, so its callbacks hold a Ref and do nothing if the
    // building has gone. The time left is passed as a function, so it can be read afresh instead
    // of being fixed now.
    const Ref<Building> self(this);
    Economy::Instance().SpeedUpTask(
        [self, confirm] {
          if (self) (self.Get()->*confirm)();
        },
        [self, timeLeft] { return self ? (self.Get()->*timeLeft)() : 0; }, tag);
    return true;
  };
  // A repair comes first when another job runs as well; that job can be sped up once the repair is
  // over.
  if (m_IsBeingRepaired) return offer("SpeedUpRepair", &Building::CompleteRepair, &Building::GetRepairTimeLeft);
  switch (m_BuildState) {
    case eBuildState_Building:
      return offer("SpeedUpBuilding", &Building::ConfirmSpeedUpBuild, &Building::GetBuildTimeLeft);
    case eBuildState_Upgrading:
      return offer("SpeedUpUpgrade", &Building::ConfirmSpeedUpBuild, &Building::GetUpgradeTimeLeft);
    case eBuildState_Removing:
      return offer("SpeedUpRemoval", &Building::SpeedUpRemoveBuilding, &Building::GetRemovalTimeLeft);
    default:
      return false;
  }
}

void Building::CancelSelectionOfThis() {
  // The selection may belong to another building, which must keep it.
  if (GameWorld* world = GameWorld::GetInstance(); world && world->GetSelectedBuilding() == this)
    world->CancelCurrentSelection();
}

void Building::ConfirmSpeedUpBuild() {
  constexpr int kYear = 31449600;  // seconds: longer than any job, so the next frame finishes it in the usual way
  // The state is left alone, so ProcessBuildState still raises the alert and leaves the building
  // to be collected. Adding as double avoids an int overflow if the time was already large.
  m_BuildStateTimeElapsed = toInt(double(m_BuildStateTimeElapsed) + kYear);
  CancelSelectionOfThis();
  SaveDataDirty();
}

void Building::SpeedUpRemoveBuilding() {
  if (const EconomyLevelData* row = GetEconomyData()) m_RemoveTimeElaped = row->m_RemovalTimeSecs;
  // Unlike a build, the removal changes its state here directly. The building still has to be
  // collected through Harvest before it disappears.
  m_BuildState = eBuildState_RemoveCompleteWaitingForHarvest;
  CancelSelectionOfThis();
  SaveDataDirty();
}

// ---- selection ----

void Building::SetSelected(bool selected, bool triggerMenu) {
  m_IsSelected = selected;
  if (!selected) {
    GetObject().SetLocalScale(m_DefaultScale);
    return;
  }
  // Selecting collects a finished build or upgrade, and does so before the menu opens, so the menu
  // shows the state afterwards. A finished removal is left to its own button, as collecting it
  // would remove the building being selected.
  if (m_BuildState == eBuildState_BuildCompleteWaitingForHarvest ||
      m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest)
    Harvest();
  if (triggerMenu) ShowWhenSelected();
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_BUILDING_SELECTED, m_DatabaseID);
  if (m_Birds >= 1) StartleBirds();
}

// Birds fly up at random. Each selection without birds, of any building, raises the chance for the next one.
void Building::StartleBirds() {
  // Without a bias, only a number above 90 makes the birds fly. After five misses the bias is 50
  // and a number above 40 is enough; after ten misses they are certain to fly.
  if (Random::Range(0, 100) + s_BirdsRandomBias <= 90) {
    s_BirdsRandomBias += 10;
    return;
  }
  s_BirdsRandomBias = 0;
  // Each bird starts up to 1 unit away from the centre on the x and z axes, so that they don't all
  // rise from one point.
  for (int i = 0; i < m_Birds && m_GameWorld; i++)
    m_GameWorld->GetAIManager().SpawnBird(GetPosition() +
                                          Vector3{Random::Range(-1.f, 1.f), 0, Random::Range(-1.f, 1.f)});
}

// ---- notifications ----

void Building::OnQueueLocalNotifications(const EventData&) {
  const bool isUpgrade = m_BuildState == eBuildState_Upgrading;
  // Only builds and upgrades are announced; repairs and removals queue no notification here.
  if (!isUpgrade && m_BuildState != eBuildState_Building) return;
  int seconds = isUpgrade ? GetUpgradeTimeLeft() : GetBuildTimeLeft();
  // Without a builder on site, the work only goes on if the player stays away for long enough.
  if (!m_ABuilderHasArrived) seconds = std::max(seconds, GameConfig::SECONDS_TO_ASSUME_NEW_SESSION + 1);
  PlayerProfile::Instance().GameNotifications().QueueLocalNotification(
      isUpgrade ? GameNotifications::eUpgrade : GameNotifications::eBuild,
      Clock::GetDate() + Clock::GetLocalOffset() + seconds,
      phraseWith(isUpgrade ? "LNUpgrade" : "LNBuild", {phrase(m_DatabaseID, m_DatabaseID)}),
      (isUpgrade ? "LNUpgrade" : "LNBuild_") + m_DatabaseID);
}
