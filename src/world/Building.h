#pragma once
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/events/EventData.h"
#include "economy/Person.h"
#include "economy/TechTree.h"
#include "engine/files/Json.h"
#include "engine/objects/SceneObject.h"
#include "hud/context/ContextButton.h"
#include "presentation/characters/AnimationMappings.h"
#include "world/Season.h"

class AICharacter;
class AudioSource;
class EconomyLevelData;
class GameWorld;
class Material;
class ObjectTemplate;
class PlotMarker;
class ResourceBundle;
struct BuildingLabel;
struct HarvestItem;
struct ProgressBar;
struct TaskData;

// Everything that stands in the village: it is placed, built, upgraded, damaged, repaired, moved and removed. Special
// buildings derive from it and change a few operations.
//
// GameWorld creates a building from its template, gives it its database entry and owns it. Its model is a child object
// that is rebuilt whenever level, state, season or damage call for another one. Timestamps are game-clock seconds, and
// -1 means not set. To "harvest" a finished job is to collect it.
//
// It is implemented in five files: Building.cpp (data and saving), BuildingLifecycle.cpp (placing, jobs, selling),
// BuildingAssets.cpp (model, marker, animals, visitors), BuildingInterface.cpp (the HUD) and BuildingDamage.cpp.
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

  void OnStart() override;
  void OnStep() override;
  void OnDestroy() override;

  // ---- identity and properties ----
  void SetDatabaseObject(const Json& object, const std::string& databaseId);
  virtual void ExtractDBProperties() {}  // subclasses read their own properties here
  virtual void SetLevel(int level);      // a change of level restores full health
  // Reads a property from the highest level block at or below the level, or else from the entry's root. The result is
  // missing when neither has it.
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
  bool SupportsAutoSell() const { return m_AutoSell; }  // sold automatically when another building covers it
  int GetPopCap();
  bool HasBeenPlaced() const { return m_PlacementConfirmed; }
  bool IsBeingDragged() const { return !m_PlacementConfirmed || m_BeingMoved; }
  Vector3 GetPosition() const;
  Vector3 GetSavePos() const;  // during a drag, the position before it
  bool IsNotBeingBuilt() const { return m_BuildState != eBuildState_Building; }
  bool IsInBuildOrUpgradeState() const;
  bool IsBuilder(const AICharacter& character) const;
  static bool IsAmong(const People& people, const Person& person);

  // ---- saving ----
  static std::string GetBuildStateID(BuildState state);
  static BuildState GetBuildStateFromID(std::string_view id);
  Json Serialize();                          // cached until SaveDataDirty is called
  virtual void Serialize(Json& /*data*/) {}  // subclasses add their own members here
  virtual void DeSerialize(const Json& data);
  void SaveDataDirty();  // also requests an autosave
  static Json IdsOf(const People& people);
  // Allocates the villagers of a saved id list to this building again, skipping unknown ids.
  People RestoreWorkers(const Json& ids, Person::BuildingAllocationReason reason);
  // The crew of a suspended job when it goes on. Its old workers may be busy elsewhere, so any free villagers replace
  // them. Returns nothing until there are enough.
  std::optional<People> ReplaceWorkers(const Json& ids, Person::BuildingAllocationReason reason);

  // ---- placing and moving ----
  static Vector3 SnapToGrid(Vector3 position, Vector2 gridSize);
  // Whether a footprint overlaps this building. An auto-sell building counts only with `ignoreAutoSell`.
  bool CheckForGridCollision(Vector3 position, Vector2 gridSize, bool ignoreAutoSell) const;
  // A new building that nobody holds is placed at once. One in the player's hand follows the finger until it lifts.
  void TakeInHand() { m_IsInHand = true; }
  // Checks the rules and asks for payment, which ends in OnBuildConfirmed or OnBuildCanceled.
  void ConfirmPlacement();
  void CancelPlacement();  // removes a new building, or returns a moved one to its old position
  void OnBuildConfirmed();
  void RecordBuildStarted(const ResourceBundle& cost);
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

  // ---- jobs: building, upgrading and removing ----
  void StartBuild();
  void StartUpgrade();
  void CompleteBuild();
  void CompleteUpgrade() { CompleteBuild(); }
  virtual bool Harvest();             // collects what is finished
  virtual bool SpeedUpCurrentTask();  // offers to finish the running job for pearls; false without one
  void ConfirmSpeedUpBuild();
  void SpeedUpRemoveBuilding();
  virtual void RemoveBuilding();
  virtual void SellBuilding();  // refunds part of the coin price and removes the building
  bool IsRemoveable();          // whether removal is offered at all
  bool RemovalConditionsMet();  // no job is running, and the player has the required level and tool
  virtual void AddBuildCompleteAlert();
  virtual bool RequireABuilderToArrive() const { return true; }
  virtual bool ShouldReOpenBuildMenuOnPurchase() const { return false; }
  bool ShouldAutoUpgrade() const { return m_ShouldAutoUpgrade; }
  virtual void OnReturnFromIdle();  // after a time away, workers count as arrived
  virtual bool HasInProgressAction() const;
  virtual bool HasFinishedAction() const;
  virtual bool HasHarvestAction() const;
  bool HasUpgradeAction() const { return m_BuildState == eBuildState_UpgradeCompleteWaitingForHarvest; }
  // These return seconds, and 0 when that job is not running.
  int GetBuildTimeLeft();
  int GetUpgradeTimeLeft();
  int GetRemovalTimeLeft();
  int GetPriceOfUpgradeTimeLeft();  // in pearls; 0 when no upgrade is running
  virtual int WorkersAllocated() const { return int(m_Builders.size()); }

  // ---- selection and reminders ----
  void SetSelected(bool selected, bool triggerMenu);
  virtual void ShowWhenSelected() {}  // subclasses open their panel here
  virtual void OnQueueLocalNotifications(const EventData& data);

  // ---- model, plot marker, animals and visitors ----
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
  virtual Vector3 GetAnimalAIPos(const AICharacter& animal) const;  // each animal has a position of its own
  virtual Vector3 GetLocationForAIToVisit();
  virtual Vector3 GetEntryPointPosition() const { return GetPosition(); }
  bool IsWithinReach(Vector3 position) const;  // of somebody who works on it from there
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
  float GetHealthPercent() const;     // 0 to 1
  float GetHealthBarPercent() const;  // 0 to 1; stays at 1 until damage starts to slow production
  void ApplyDamage(float hp);         // only an idle building takes damage
  void ApplyDailyDamage(float days);
  static void DamageAllBuildings(float hp);
  static void RepairAllBuildings();
  void OnDamageAllBuildingsEvent(const EventData& data);
  void OnRepairAllBuildings() { CompleteRepair(); }
  virtual bool IsProductionEnabled() const;  // false while destroyed or during a gathering at the fire
  virtual bool ShouldApplyProductionPenaltyWhenDamaged() const { return false; }
  float GetProductionTimePenaltyRatio() const;  // the fraction by which damage lengthens jobs
  int GetSecondsRequiredForFullRepair();
  int GetNumPeopleRequiredForRepair() const { return 1; }
  void StartRepair();
  void CompleteRepair();
  int GetRepairTimeLeft() const { return m_IsBeingRepaired ? m_RepairTime - m_RepairTimeElapsed : 0; }

 protected:
  // Warns about a second instance of a building type of which only the newest is used.
  void WarnOfAnother(const Building* current, const char* kind) const;

  // ---- helpers for data, placement and jobs ----
  void ForgetEconomyData();
  void ApplyLevel();
  void SetIdleAudio(const std::string& name);
  void Drag(Vector3 screenPoint);
  void AddBuilders(int count, Person::BuildingAllocationReason reason);
  void ReleaseBuilders();
  void StartRemoval();
  void CancelRemoval();
  int GetRequiredBuildTime();
  bool IsWorkPaused();  // during a gathering at the fire, and until the first builder arrives
  // Adds the whole seconds since `stamp` to `elapsed` unless paused, and advances `stamp` in either case.
  static void CountTime(int64_t& stamp, int& elapsed, bool isPaused);
  void CancelSelectionOfThis();
  void StartleBirds();
  void AttemptRemoval();

  // ---- helpers for the plot marker and the model ----
  void MakePlotMarker();
  void ShowPlotMarker(Colour colour);
  void HidePlotMarker();
  std::string GetSeasonalString(const std::string& name) const;
  std::string ChooseAsset();
  void PrepareAsset(SceneObject& asset);
  void CollectVisitMarkers();

  // ---- helpers for the HUD ----
  // The job whose progress is shown above the building.
  struct RunningJob {
    bool isRunning = false;
    int duration = 0, timeLeft = 0;  // seconds
  };
  RunningJob GetRunningJob();
  static void FillProgressBar(ProgressBar& bar, int duration, int timeLeft);
  // Sets a harvest bubble's count, its label and the vertical position of its icon.
  static void FillHarvestItem(HarvestItem& item, const std::string& number, const char* labelTag, float iconY);

  // ---- the stages of OnStep, in order ----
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
  int64_t m_LastUpdateTimeCheck = -1;  // the time of the last step, for detecting time away

  // ---- properties from the object database ----
  Json m_DatabaseObject;
  std::string m_DatabaseID, m_BuildingType, m_GroupID;
  Vector2 m_GridSize{0};
  float m_Height = 2.5f;
  bool m_CanBeMoved = true, m_CanBeSelected = true, m_CanBuildAnywhere = false;
  bool m_AutoSell = false;

  // ---- the level and its cached rows of the rule table ----
  int m_Level = -1;
  int m_LastFetchedEconomyData = -1, m_LastFetchedTargetEconomyData = -1;  // the levels of the cached rows
  const EconomyLevelData* m_EconomyLevelData = nullptr;
  const EconomyLevelData* m_EconomyLevelDataBuildTargetLevel = nullptr;
  bool m_ShouldAutoUpgrade = false;  // starts and collects its upgrades by itself
  bool m_UseAxeToRemove = true;

  // ---- placing and moving ----
  bool m_PlacementConfirmed = false;
  bool m_AwaitingPlacementConfirmation = false;  // dropped, and waiting for the payment
  bool m_PlacedInInvalidLocation = false;        // a new building was dropped where it cannot stand
  bool m_IsInHand = false;                       // until the finger lifts
  bool m_CurrentLocationValid = false;
  TechTree::PreReqFailure m_PlacementFailureReason;
  bool m_WasPlacedByPlayer = true;  // false suppresses the placement sound, statistics and experience
  bool m_BeingMoved = false;
  Vector3 m_PreMovePosition{0};
  Vector3 m_LastDragPos{0};
  float m_RotationTimer = 0;     // seconds until a building that is held still turns by 90 degrees
  Ref<PlotMarker> m_PlotMarker;  // created when it is first shown
  bool m_PlotMarkerCollided = false, m_PlotMarkerVisible = false;

  // ---- building, upgrading and removing ----
  BuildState m_BuildState = eBuildState_NotPlaced;
  int m_BuildTargetLevel = 1;
  int64_t m_LastBuildUpdateTime = -1;
  int m_BuildStateTimeElapsed = -1;  // seconds of work on the build or upgrade
  int64_t m_LastRemoveUpdateTime = -1;
  int m_RemoveTimeElaped = 0;  // seconds of work on the removal
  People m_Builders;           // the workers of any of the three jobs
  bool m_ABuilderHasArrived = true;

  // ---- damage and repair ----
  float m_MaxHP = 0, m_HP = 0;
  bool m_IsInvicible = false, m_IsDestroyed = false;
  bool m_IsBeingRepaired = false;
  int m_RepairTime = 0;  // the repair's duration in seconds
  int m_RepairTimeElapsed = 0;
  int64_t m_LastRepairUpdateTime = -1;
  float m_RepairStartHP = 0;  // health rises linearly from this during the repair
  People m_RepairPeople;
  bool m_SomeoneArrivedToRepair = true;

  // ---- the model ----
  Ref<SceneObject> m_RenderAsset;
  bool m_AssetsInvalid = true;               // the model must be rebuilt
  Season m_AssetsSeason = Season::eUnknown;  // the season that the model was built for
  bool m_RenderAssetEnabled = false, m_UsingSilhouetteAsset = false, m_UsingDamagedAsset = false;
  bool m_UsingUnderConstructionAsset = false;
  float m_AssetRotationY = 180;  // degrees

  // ---- animation, effects and sound ----
  float m_AnimationTimer = 0;  // seconds; drives the pulse of a selected building
  Vector3 m_DefaultScale{1};
  Vector3 m_AssetDefaultScale{1};
  float m_ScalePopModifier = 0;
  float m_ScaleInModifier = 1;                        // rises from 0 to 1 while a new model grows in
  Ref<SceneObject> m_UnderConstructionAssetToRemove;  // the scaffold, while it shrinks away
  std::string m_PlacementVFX = "Prefabs/Effects/Upgrade_Dust", m_PlacementVFXWinter = "Prefabs/Effects/Upgrade_Snow";
  std::string m_IdleAudio;
  Ref<SceneObject> m_AudioSourceGO;
  Ref<AudioSource> m_AudioSource;

  // ---- animals and visitors ----
  std::string m_ChildAnimalID;
  int m_DesiredChildAnimalCount = 0;
  std::vector<Ref<AICharacter>> m_ChildAnimals;
  std::vector<Vector3> m_AIVisitMarkersFree;  // shuffled visitor positions that have not been handed out yet
  int m_Birds = 0;                            // how many birds a selection can startle
  static int s_BirdsRandomBias;               // rises with each selection that startles none

  // ---- selection and HUD ----
  bool m_IsSelected = false;
  int m_ContextMenuFrames = 0;  // frames for which the context menu still counts as showing
  bool m_ShowLabel = false;
  BuildingLabel* m_Label = nullptr;
  int64_t m_LastRepairMenuTrigger = -1;  // when a repair was last offered

  // ---- saving ----
  Json m_JSONObject;  // the cached save data of this base class
  bool m_SaveDataDirty = true;
};
