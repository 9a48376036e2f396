#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/events/CallBackManager.h"
#include "economy/PeopleManager.h"
#include "economy/TechTree.h"
#include "engine/files/Json.h"
#include "engine/objects/ComponentTypes.h"
#include "hud/context/ContextButton.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/WeatherManager.h"

class AICharacter;
class AudioSource;
class EconomyLevelData;
class GameWorld;
class Material;
class ObjectTemplate;
class PlotMarker;
struct BuildingLabel;
struct HarvestItem;
struct ProgressBar;
struct TaskData;

// Everything that stands in the village: it is placed, built, upgraded, damaged, repaired, moved and removed. Special
// buildings derive from it and change a few operations.
//
// The world makes a building from its template, tells it what it is, and keeps it; its visible body is a child object
// that is rebuilt whenever level, state, season or damage ask for another look. Times are game-clock seconds; -1 is not
// yet stamped.
//
// The bodies stand in five files: Building.cpp (data and save), BuildingLifecycle.cpp (placing, jobs, selling),
// BuildingAssets.cpp (body, marker, animals, visitors), BuildingInterface.cpp (what the HUD shows), BuildingDamage.cpp.
class Building : public Component {
 public:
  enum BuildState {
    eBuildState_NotPlaced = 0,
    eBuildState_Building = 1,
    eBuildState_BuildCompleteWaitingForHarvest = 2,
    eBuildState_Idle = 3,
    eBuildState_Upgrading = 4,
    eBuildState_UpgradeCompleteWaitingForHarvest = 5,
    eBuildState_Removing = 6,
    eBuildState_RemoveCompleteWaitingForHarvest = 7,
    eBuildState_Count = 8  // also what an unknown saved state reads as: the building then stands inert
  };
  using Person = PeopleManager::Person;
  using PersonPtr = PeopleManager::PersonPtr;
  using People = PeopleManager::People;

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  // ---- what it is ----
  void SetDatabaseObject(const Json& object, const std::string& databaseId);
  virtual void ExtractDBProperties() {}  // a kind of building reads its own properties here
  virtual void SetLevel(int level);
  // A property as seen from a level: that of the highest level block at or below it, else the root's. Missing when
  // absent.
  const Json& GetDatabaseObjectProperty(std::string_view name) const {
    return GetDatabaseObjectProperty(name, m_Level);
  }
  const Json& GetDatabaseObjectProperty(std::string_view name, int level) const;
  std::string GetDatabaseObjectString(std::string_view name) const { return GetDatabaseObjectProperty(name).AsText(); }
  // Rows of the rule table; null when the table has none.
  const EconomyLevelData* GetEconomyData();
  const EconomyLevelData* GetEconomyDataBuildTargetLevel();
  const EconomyLevelData* GetEconomyDataForLevel(int level) const;

  int GetLevel() const { return m_Level; }
  int GetBuildTargetLevel() const { return m_BuildTargetLevel; }
  BuildState GetBuildState() const { return m_BuildState; }
  const std::string& GetDatabaseID() const { return m_DatabaseID; }
  const std::string& GetBuildingType() const { return m_BuildingType; }
  const std::string& GetGroupID() const { return m_GroupID; }
  Vector2 GetGridSize() const { return m_GridSize; }  // along x and z
  float GetHeight() const { return m_Height; }
  float GetProgressBarHeight() const { return m_Height * 0.25f; }
  bool SupportsAutoSell() const { return m_AutoSell; }
  int GetPopCap();
  bool HasBeenPlaced() const { return m_PlacementConfirmed; }
  bool IsBeingDragged() const { return !m_PlacementConfirmed || m_BeingMoved; }
  Vector3 GetPosition() const;
  Vector3 GetSavePos() const;
  bool IsNotBeingBuilt() const { return m_BuildState != eBuildState_Building; }
  bool IsInBuildOrUpgradeState() const;
  bool IsBuilder(const AICharacter& character) const;
  static bool IsAmong(const People& people, const Person& person);

  // ---- saving ----
  static std::string GetBuildStateID(BuildState state);
  static BuildState GetBuildStateFromID(std::string_view id);
  Json Serialize();                          // keeps its text until something changes
  virtual void Serialize(Json& /*data*/) {}  // a kind of building adds its own members here
  virtual void DeSerialize(const Json& data);
  void SaveDataDirty();  // and asks for an autosave
  static Json IdsOf(const People& people);
  // Those of a saved list who still live, at work here again.
  People RestoreWorkers(const Json& ids, Person::BuildingAllocationReason reason);

  // ---- placing and moving ----
  static Vector3 SnapToGrid(Vector3 position, Vector2 gridSize);
  bool CheckForGridCollision(Vector3 position, Vector2 gridSize, bool ignoreAutoSell) const;
  void ConfirmPlacement();
  void CancelPlacement();
  void OnBuildConfirmed();
  void OnBuildCanceled();
  void StartMoveDrag();
  virtual void OnBuildingMoved();
  void OnBuildingMovedEvent(const EventData& data);
  bool CanBeMoved() const;
  bool CanBePlacedAnywhere() const;
  virtual bool CanBeSelected() const;
  bool IsPlacedInInvalidLocation() const { return m_PlacedInInvalidLocation; }
  bool GetCurrentLocationValid() const { return m_CurrentLocationValid; }
  void SetPlacedByPlayer(bool wasPlacedByPlayer) { m_WasPlacedByPlayer = wasPlacedByPlayer; }

  // ---- jobs ----
  void StartBuild();
  void StartUpgrade();
  void CompleteBuild();
  void CompleteUpgrade() { CompleteBuild(); }
  virtual bool Harvest();  // collects what is finished
  virtual bool SpeedUpCurrentTask();
  void ConfirmSpeedUpBuild();
  void SpeedUpRemoveBuilding();
  virtual void RemoveBuilding();
  virtual void SellBuilding();
  bool IsRemoveable();
  bool RemovalConditionsMet();
  virtual void AddBuildCompleteAlert();
  virtual bool RequireABuilderToArrive() const { return true; }
  virtual bool ShouldReOpenBuildMenuOnPurchase() const { return false; }
  bool ShouldAutoUpgrade() const { return m_ShouldAutoUpgrade; }
  virtual void OnReturnFromIdle();  // after a time away, workers count as arrived
  virtual bool HasInProgressAction() const;
  virtual bool HasFinishedAction() const;
  virtual bool HasHarvestAction() const;
  bool HasUpgradeAction() const { return m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest; }
  int GetBuildTimeLeft();
  int GetUpgradeTimeLeft();
  int GetRemovalTimeLeft();
  virtual int WorkersAllocated() const { return int(m_Builders.size()); }

  void SetSelected(bool selected, bool triggerMenu);
  virtual void ShowWhenSelected() {}  // a kind of building opens its panel here
  virtual void OnQueueLocalNotifications(const EventData& data);

  // ---- body, marker, animals, visitors ----
  virtual std::shared_ptr<const ObjectTemplate> LoadPlotMarkerAsset();
  virtual Vector3 GetPlotMarkerLocalOffset() const { return Vector3(0); }
  virtual bool ShowPlotMarkerWhenSelected() const { return false; }
  void SetPlotMarkerCollidedWithObject(bool collided);
  bool NeedsNewAssets() const { return m_AssetsInvalid; }
  void RefreshAssets();
  virtual void OnAssetsReloaded() {}
  virtual void SetAssetRotation(float y);
  float GetAssetRotation() const { return m_AssetRotationY; }
  SceneObject* GetRenderAsset() const { return m_RenderAsset.Get(); }
  void TriggerScalePop() { m_ScalePopModifier = 0.15f; }
  void TriggerPlacementVFX();
  virtual void ShowRanderAsset(bool show);
  void OnDisableAllRenderEvent();
  void OnRefreshAssetsEvent() { m_AssetsInvalid = true; }
  static void SetLayerRecursively(SceneObject* object, int newLayer);
  void DespawnAllAnimals();
  virtual void OnRemove() { DespawnAllAnimals(); }
  virtual Vector3 GetAnimalAIPos() const;
  virtual Vector3 GetLocationForAIToVisit();
  virtual Vector3 GetEntryPointPosition() const { return GetPosition(); }
  virtual bool IsCharacterAtBuilding(const AICharacter& character) const;

  // ---- what the interface shows ----
  std::vector<ContextButton> GetContextButtons();
  virtual void AddContextButtons(std::vector<ContextButton>& buttons);
  virtual void OnContextButton(const ContextButton& button);
  bool IsShowingContextMenu() const { return m_ContextMenuFrames > 0; }
  virtual float GetContextMenuYOffset() const { return HasInProgressAction() ? 0.f : 150.f; }
  virtual bool HasSpeedUpContextAction() const { return HasInProgressAction(); }
  virtual bool UseOffsetCameraWhenSelected() const { return true; }
  virtual void AddToTaskMenu(std::vector<TaskData>& taskList);
  virtual bool SetProgressBar(ProgressBar& bar);
  virtual void SetHarvestItem(HarvestItem& item);
  virtual std::string GetHarvestAction() const { return ""; }
  virtual std::string GetCurrentActionName(const Person& person) const;
  virtual std::string GetCurrentActionIcon(const Person& person) const;
  virtual AnimationMappings::AnimationID GetAIInteractionAnimation(const Person& person) const;
  std::string GetStatusText() const;
  std::string GetNameTag();
  bool ShouldShowRepairOption() const;
  void AttemptRepair();
  bool ShowRepairMenu(bool force, const std::string& menuOnDismiss);

  // ---- damage and repair ----
  float GetHP() const { return m_HP; }
  float GetMaxHP() const { return m_MaxHP; }
  bool IsInvicible() const { return m_IsInvicible; }
  bool IsDestroyed() const { return m_IsDestroyed; }
  bool IsBeingRepaired() const { return m_IsBeingRepaired; }
  float GetHealthPercent() const;
  float GetHealthBarPercent() const;
  void ApplyDamage(float hp);
  void ApplyDailyDamage(float days);
  static void DamageAllBuildings(float hp);
  static void RepairAllBuildings();
  void OnDamageAllBuildingsEvent(const EventData& data);
  void OnRepairAllBuildings() { CompleteRepair(); }
  virtual bool IsProductionEnabled() const;
  virtual bool ShouldApplyProductionPenaltyWhenDamaged() const { return false; }
  float GetProductionTimePenaltyRatio() const;
  int GetSecondsRequiredForFullRepair();
  int GetNumPeopleRequiredForRepair() const { return 1; }
  void StartRepair();
  void CompleteRepair();
  int GetRepairTimeLeft() const { return m_IsBeingRepaired ? m_RepairTime - m_RepairTimeElapsed : 0; }

 protected:
  // For the kinds of which only the latest counts.
  void WarnOfAnother(const Building* current, const char* kind) const;

  void ForgetEconomyData();
  void ApplyLevel();
  void SetIdleAudio(const std::string& name);
  void Drag(Vector3 screenPoint);
  void AddBuilders(int count, Person::BuildingAllocationReason reason);
  void ReleaseBuilders();
  void StartRemoval();
  void CancelRemoval();
  int GetRequiredBuildTime();
  bool IsWorkPaused();
  // Whole seconds since the stamp count unless paused; the stamp moves on in any case.
  static void CountTime(int64_t& stamp, int& elapsed, bool isPaused);
  void CancelSelectionOfThis();
  void StartleBirds();
  void AttemptRemoval();

  void MakePlotMarker();
  void ShowPlotMarker(Colour colour);
  void HidePlotMarker();
  std::string GetSeasonalString(const std::string& name) const;
  std::string ChooseAsset();
  void DressAsset(SceneObject& asset);
  void CollectVisitMarkers();

  // The job that shows over the building.
  struct RunningJob {
    bool isRunning = false;
    int duration = 0, timeLeft = 0;  // seconds
  };
  RunningJob GetRunningJob();
  static void FillProgressBar(ProgressBar& bar, int duration, int timeLeft);
  // What stands beside the picture of a bubble: how many there are, and the phrase below.
  static void FillHarvestItem(HarvestItem& item, const std::string& number, const char* labelTag, float iconY);

  // The steps of a frame, in their order.
  void UpdatePlotMarkers();
  void ProcessPlacement();
  void ProcessAnimals();
  void ProcessRepair();
  void ProcessBuildState();
  void ProcessAssetsState();
  void ProcessAutoUpgrade();
  void ProcessScaleAnimations();
  void ProcessNameLabel();

  Ref<GameWorld> m_GameWorld;
  bool m_ShouldAutoUpgrade = false;
  std::string m_PlacementVFX = "Prefabs/Effects/Upgrade_Dust", m_PlacementVFXWinter = "Prefabs/Effects/Upgrade_Snow";
  float m_AnimationTimer = 0;
  Vector3 m_DefaultScale{1};

  BuildState m_BuildState = eBuildState_NotPlaced;
  int64_t m_LastBuildUpdateTime = -1;
  int m_BuildStateTimeElapsed = -1;
  int m_BuildTargetLevel = 1;

  Json m_DatabaseObject;
  std::string m_DatabaseID, m_BuildingType, m_GroupID;
  Vector2 m_GridSize{0};
  int m_Level = -1;

  float m_MaxHP = 0, m_HP = 0;
  bool m_IsInvicible = false, m_IsDestroyed = false;
  bool m_IsBeingRepaired = false;
  int m_RepairTime = 0;
  float m_RepairStartHP = 0;
  People m_RepairPeople;
  bool m_SomeoneArrivedToRepair = true;
  int64_t m_LastRepairUpdateTime = -1;
  int m_RepairTimeElapsed = 0;

  int m_LastFetchedEconomyData = -1, m_LastFetchedTargetEconomyData = -1;
  const EconomyLevelData* m_EconomyLevelData = nullptr;
  const EconomyLevelData* m_EconomyLevelDataBuildTargetLevel = nullptr;

  std::string m_IdleAudio;
  Ref<SceneObject> m_AudioSourceGO;
  Ref<AudioSource> m_AudioSource;

  bool m_AssetsInvalid = true;
  Ref<SceneObject> m_RenderAsset;
  bool m_RenderAssetEnabled = false, m_UsingSilhouetteAsset = false, m_UsingDamagedAsset = false;

  bool m_BeingMoved = false;
  Vector3 m_PreMovePosition{0};
  bool m_PlacedInInvalidLocation = false, m_PlacementConfirmed = false, m_AwaitingPlacementConfirmation = false;
  TechTree::PreReqFailure m_PlacementFailureReason;
  bool m_AutoSell = false, m_CurrentLocationValid = false;
  int m_Birds = 0;
  Ref<PlotMarker> m_PlotMarker;
  float m_AssetRotationY = 180;
  bool m_IsSelected = false;
  bool m_CanBeMoved = true, m_CanBeSelected = true, m_CanBuildAnywhere = false;
  float m_Height = 2.5f;

  int64_t m_LastRemoveUpdateTime = -1;
  int m_RemoveTimeElaped = 0;
  People m_Builders;
  bool m_ABuilderHasArrived = true;

  WeatherManager::Season m_AssetsSeason = WeatherManager::eUnknown;
  int m_ContextMenuFrames = 0;  // for which the context menu still counts as showing
  bool m_PlotMarkerCollided = false, m_PlotMarkerVisible = false;
  std::string m_ChildAnimalID;
  int m_DesiredChildAnimalCount = 0;
  std::vector<Ref<AICharacter>> m_ChildAnimals;
  std::vector<Vector3> m_AIVisitMarkersFree;
  bool m_UseAxeToRemove = true;

  Json m_JSONObject;
  bool m_SaveDataDirty = true;

  float m_ScalePopModifier = 0;
  Vector3 m_AssetDefaultScale{1};
  bool m_WasPlacedByPlayer = true;
  bool m_UsingUnderConstructionAsset = false;
  Ref<SceneObject> m_UnderConstructionAssetToRemove;
  float m_ScaleInModifier = 1;
  Vector3 m_LastDragPos{0};
  float m_RotationTimer = 0;
  int64_t m_LastUpdateTimeCheck = -1;

  bool m_ShowLabel = false;
  BuildingLabel* m_Label = nullptr;
  int64_t m_LastRepairMenuTrigger = -1;

  static int s_BirdsRandomBias;
};
