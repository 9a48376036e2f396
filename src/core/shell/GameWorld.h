#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/files/Json.h"
#include "engine/objects/SceneObject.h"

class AIManager;
class Building;
class GameWorldGrid;
class MD5TextFile;
class ObstacleManager;
class PeopleManager;
class ScavengeManager;
struct PopupData;

// The village: its buildings, its people and the selection.
//
// It is loaded in stages, one per frame, behind the load screen. Afterwards it steps its managers in every frame. It is
// implemented in three files: GameWorld.cpp (loading and frame), GameWorldSave.cpp (saving and backups) and
// GameWorldTerrain.cpp (heights, placement, spawning).
class GameWorld : public Component {
 public:
  enum LoadState {
    eNone = 0,
    eWaitForLoadScreen = 1,
    eUnloading = 2,
    eLoadData = 3,
    eLoadEconomy = 4,
    eLoadingPeopleManager = 5,
    eLoadingObstacleManager = 6,
    eStreamingInBuildings = 7,
    eLoadingWeatherManager = 8,
    eLoadingStats = 9,
    eLoadScavengables = 10,
    eLoadQuests = 11,
    ePostProcessLoad = 12,
    eFullyLoaded = 13
  };
  enum CanPlaceBuildingResult { eCanPlace = 0, eGroundNotFlat = 1, eOutOfBounds = 2, eOccupiedSpace = 3, eUnknown = 4 };
  using Buildings = std::vector<Ref<Building>>;

  static GameWorld* GetInstance();  // null before the island is loaded

  GameWorld();
  ~GameWorld() override;
  void OnCreate() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnDestroy() override;

  bool IsFullyLoaded() const { return m_LoadState == eFullyLoaded; }
  bool ShouldShowLoading() const { return !IsFullyLoaded(); }
  bool IsPerformingReset() const { return m_IsPerformingReset; }
  // True while buildings are destroyed by the unload rather than by the player.
  bool IsUnloading() const { return m_IsUnloading; }
  bool ProcessLoading();

  PeopleManager& GetPeopleManager() { return *m_PeopleManager; }
  ObstacleManager& GetObstacleManager() { return *m_ObstacleManager; }
  AIManager& GetAIManager() { return *m_AIManager; }
  ScavengeManager& GetScavengeManager() { return *m_ScavengeManager; }

  // ---- selection ----
  const Ref<Building>& GetSelectedBuilding() const { return m_SelectedBuilding; }
  const Ref<Building>& GetDraggingBuilding() const { return m_DraggingBuilding; }
  void SelectBuilding(const Ref<Building>& building, bool triggerMenu);
  void CancelCurrentSelection();
  void OnCameraTapBuilding(const Ref<Building>& building);

  // ---- buildings; the next call may rebuild these lists, so copy one before a loop that changes the world ----
  const Buildings& GetAllBuildings();
  const Buildings& GetInProgressBuildings();
  const Buildings& GetHarvestableBuildings();
  const Buildings& GetDamageableBuildings();
  Buildings GetAllBuildingsOfType(std::string_view databaseId) const;
  Building* FindBuildingByID(std::string_view id) const;
  Building* GetBuildingAtWorldPos(Vector3) const { return nullptr; }

  // ---- terrain ----
  float GetTerrainHeight(float x, float z) const;  // -1 where there is none
  float GetTerrainHeight(float x, float z, Vector3& normal) const;
  static Vector3 PutOnTerrain(Vector3 position);  // changes only the height, and nothing without a world
  Vector3 GetTerrainPosUnderTouch(Vector2 touch) const;
  bool IsUnderFog(float x, float z) const;
  bool IsUnderFog(Vector3 position) const { return IsUnderFog(position.x, position.z); }
  bool IsUnderFog(const Building& building) const;  // whether any part of it is
  void SeaGenerationRayCast(float x, float z, bool& isShore, bool& blockSea) const;
  bool CanTerrainLocationBeBuiltOn(float x, float z) const;
  CanPlaceBuildingResult CanPlaceBuilding(const Building* building);
  CanPlaceBuildingResult CanPlaceBuilding(Vector3 position, Vector2 gridSize, const Building* ignore,
                                          bool ignoreTerrainChecks);
  // Whether obstacles and scavenging spots may appear here: the cell must be free even of paths and decorations.
  bool IsFreeForWildGrowth(Vector3 position) const;

  // ---- spawning and removal ----
  Building* SpawnBuilding(const std::string& databaseId, Vector3 position);  // null when it has no template
  SceneObject* SpawnObject(const std::string& templateName, Vector3 position);
  Building* LoadBuildingFromJSON(const Json& data);
  void RemoveBuilding(const Ref<Building>& building);

  // ---- saving ----
  static std::string GameDefaultSavePath();
  void RequestAutoSave();
  bool SaveWorld(const std::string& fileName, bool writeToDiskNow, bool writeBackupToo);
  bool ForceSaveNow();
  Json GenerateSaveGame();
  bool CommitSaveDataToDisk(bool writeBackupToo);
  bool AutoSave() const { return m_AutoSave; }
  void SetAutoSave(bool autoSave) { m_AutoSave = autoSave; }
  static std::string GetBackupSavePath();
  void PruneBackups(const std::string& justWritten) const;
  bool AttemptBackupRestore();
  // Saves the village and copies the save to a file that is never deleted. Developer commands call this before they
  // replace the village. Returns false if that failed.
  bool ArchiveSave();

  // ---- loading ----
  void LoadPlayersDefaultSaveGame();
  void LoadWorld(const std::string& fileName);
  void LoadWorldFromResources(const std::string& path);
  void LoadDefaultWorld();
  void UnloadWorld();
  void ResetAllProgress();

  void GoToAppUpdate(const PopupData& data);
  void GenericPopupCallback(const PopupData& data);

 private:
  CanPlaceBuildingResult CheckGround(Vector3 centre, Vector2 gridSize) const;
  // The first building that overlaps an area. Auto-sell buildings usually make way, so they only count on request.
  Building* FindBlockingBuilding(Vector3 centre, Vector2 gridSize, const Building* ignore, bool countAutoSell) const;
  void RequestLoad(std::string path, bool fromResources);
  bool ReadWorldDocument();
  void WriteBackup(const MD5TextFile& file);
  void PollWorldState();
  void StepSaving(float delta);
  void StepManagers();
  void StepSoakTest(float delta);
  void CheckVersion();
  void StreamInBuildings();
  bool LoadBuildingModels();  // a few per call; false when all are loaded
  void FinishLoading();

  Ref<Building> m_DraggingBuilding, m_SelectedBuilding;
  Buildings m_AllBuildings;
  bool m_WorldStatePollDirty = true;
  Buildings m_InProgressBuildings, m_HarvestableBuildings, m_DamageableBuildings;
  std::unique_ptr<PeopleManager> m_PeopleManager;
  std::unique_ptr<ObstacleManager> m_ObstacleManager;
  std::unique_ptr<AIManager> m_AIManager;
  std::unique_ptr<ScavengeManager> m_ScavengeManager;
  bool m_IsPerformingReset = false, m_IsUnloading = false;
  LoadState m_LoadState = eNone;
  std::string m_ToLoadPath;
  bool m_LoadFromResources = false;
  Json m_LoadingJSON;
  int m_NumJsonBuildingsLoaded = 0;
  bool m_SaveRequested = false;
  float m_MaxSaveFreq = 10, m_SaveLimitTimer = 0;
  bool m_AutoSave = true;
  bool m_IsUnloadedByHand = false;  // by a developer command; nothing is saved until the next load
  std::unique_ptr<GameWorldGrid> m_DebugGrid;
  int m_CommitSaveDelayFrames = 0;
  std::string m_SaveFilePath;
  Json m_JSaveData;
  bool m_VersionCheckDone = false;
  float m_SoakTestTimer = 5;
  int m_SoakTestStage = 0;
  int64_t m_LastBackupTime = -1;
  int m_RestoreBackupAttempts = 0;
  bool m_HasLostSave = false;  // there was a save or a backup, but it could not be loaded
  // The backups that existed when a save could not be loaded. This run neither overwrites nor deletes them.
  std::vector<std::string> m_ProtectedBackups;
  // Saved buildings that the data tables do not contain. They are written back unchanged, in case a later version of
  // the tables has them again.
  std::vector<Json> m_UnspawnedBuildings;
};
