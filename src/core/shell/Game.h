#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/framework/DebugMenu.h"
#include "core/shell/SceneController.h"
#include "engine/objects/ComponentTypes.h"
#include "screens/Popups.h"

class Texture;

// The game itself: it boots behind splash and load screen, a step a frame, then hands each frame to the place that is shown
// and steps the managers that serve all places, in their order.
//
// The bodies stand in four files: Game.cpp (the frame, back key, pause), GameBoot.cpp (the boot and the splash), GameScenes.cpp
// (places), GameDeveloperMenu.cpp (commands for developers).
class Game : public Component {
 public:
  enum GameState {
    eGameState_RequestPermissions = 0,
    eGameState_CheckPermissions = 1,
    eGameState_Boot = 2,
    eGameState_LoadTech = 3,
    eGameState_LoadProfile = 4,
    eGameState_LoadBootMenus = 5,
    eGameState_WaitForLoadScreen = 6,
    eGameState_TransitionToLoadScreen = 7,
    eGameState_StartCloudSync = 8,
    eGameState_WaitForCloudSync = 9,
    eGameState_StartABTestSync = 10,
    eGameState_WaitForABTestSync = 11,
    eGameState_LoadDatabases = 12,
    eGameState_LoadFullMenus1 = 13,
    eGameState_LoadFullMenus2 = 14,
    eEnterFirstScene = 15,
    eLoadSubScene = 16,
    eInScene = 17
  };

  static Game* Instance();  // null before the main scene is made
  static bool IsInstanced() { return Instance() != nullptr; }

  void OnCreate() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnGui() override;
  void OnPause(bool paused) override;
  int GetStepTurn() const override { return eTurnApplication; }

  GameState GetState() const { return m_GameState; }
  bool IsCloudSyncDone() const { return m_GameState > eGameState_WaitForABTestSync; }
  bool SceneLoaded() const { return m_SceneLoaded; }
  bool ShouldLoadScreenBeVisible() const { return m_showloading; }
  static bool IsEditModeActive();
  void HandleAndroidBackButton(const std::string& defaultMenuName);
  void OnBackConfirmed(const MenuLayerGenericPopup::PopupData& data);
  void SetLoadingImage(const std::string& path);

  // ---- places ----
  static SceneInfo* GetSceneInfo(SceneID id);
  static SceneInfo* GetSceneInfo(std::string_view sceneName);
  SceneInfo* GetCurrentSceneInfo() const { return m_CurrentScene; }
  SceneID GetCurrentSceneID() const { return m_CurrentScene ? m_CurrentScene->m_SceneID : eNone; }
  SceneID GetPreviousSceneID() const { return m_PreviousScene ? m_PreviousScene->m_SceneID : eNone; }
  SceneID GetLoadingSceneID() const { return m_LoadingScene ? m_LoadingScene->m_SceneID : eNone; }
  bool IsLoadingScene() const { return m_LoadingScene != nullptr; }
  bool IsLoadPending() const { return m_GameState == eLoadSubScene; }
  SceneController* GetSceneController(SceneID id) const;
  SceneController* GetCurrentSceneController() const { return m_CurrentScene ? m_CurrentScene->m_Controller.get() : nullptr; }
  static void SetFirstScene(SceneID id) { s_FirstScene = id; }
  std::string GetSubSceneRootName() const;
  SceneObject* GetMainSceneCamera();
  void SetMainSceneCameraEnabled(bool enabled);
  static int GetNumNodesInScene();

  bool LoadSubScene(SceneID id, bool forceLoadEvenIfIsCurrentScene);
  bool LoadPendingSubScene();
  bool PollLoading();  // true once the place is there
  bool UnLoadSubScene(SceneID id);
  void OnSubSceneLoaded();
  void OnSubSceneUnLoaded();

  // ---- for developers ----
  void RegisterDebugMenu();
  void RefreshDebugMenu();
  void DBGBudgetReport();
  void DBGSaveWorldLayoutAs() {}
  void DBGLoadWorldLayoutAs() {}

 private:
  bool StepBoot();  // false: the rest of the frame waits, too
  void LoadDatabase(int subStep);
  void LoadMenuList(int subStep);
  void TransitionToLoadScreen();
  void EnterFirstScene();
  void ProcessInScene();
  void ProcessManagers();
  void DrawSplash();
  void QueueReminders();
  bool IsSubSceneLoadRunning() const { return m_IsLoadingLevelNonAsync || m_loadLevelAsyncOperation; }
  bool FinishSubSceneLoad(const char* how);

  void DBGEditMode();
  void ConfirmedCommand(float& timer, void (*act)());

  Ref<SceneObject> m_MainCamera;
  bool m_SceneLoaded = false;
  std::string m_SubSceneRootPrefix = "SceneRoot";
  int m_NumNodesInMainScene = -1;
  std::shared_ptr<const void> m_loadLevelAsyncOperation;
  bool m_IsLoadingLevelNonAsync = false;
  SceneInfo* m_PreviousScene = nullptr;
  SceneInfo* m_LoadingScene = nullptr;
  SceneInfo* m_CurrentScene = nullptr;
  SceneInfo* m_PendingLoadScene = nullptr;
  bool m_PendingLoadIsAsync = true, m_ForceLoadSceneEvenIfIsCurrentScene = false;

  double m_TimeOfFirstSplashFrame = -1;  // real time
  int m_StateFrameCounder = 0;
  GameState m_GameState = eGameState_RequestPermissions;
  int m_DatabasesLoadSubstate = 0, m_LoadMenusSubstate = 0;
  bool m_showloading = true, m_DesiredShowLoading = true;
  int m_AndroidPermissionRequests = 0;
  std::shared_ptr<Texture> m_LoadingImage;
  float m_SplashToLoadTransition = 1;  // 1: splash, 0: load screen
  bool m_InitalizedIAP = false;

  static std::vector<std::unique_ptr<SceneInfo>> ms_Scenes;
  static SceneID s_FirstScene;

  // A command that flips a switch; its title says how the switch stands.
  struct Toggle {
    Kiv::DebugMenu::Entry entry;
    const char* prefix;
    bool* isOn;
  };
  std::vector<Toggle> m_toggles;
  Kiv::DebugMenu::Entry m_DebugMenuEntryEditMode, m_DebugMenuEntryAutoSave, m_DebugMenuEntryUnloadWorld,
      m_DebugMenuEntryLoadDefaultWorld, m_DebugMenuEntryDBGAllQuests, m_DebugMenuEntryToggleHDUWeatherCompass,
      m_DebugMenuEntrHideMenus;
  bool m_DebugHideMenus = false;
  float m_UnloadWorldConfirm = 0, m_LoadDefaultWorldConfirm = 0;  // seconds left to press again
};
