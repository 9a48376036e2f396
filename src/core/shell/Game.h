#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/shell/SceneController.h"
#include "engine/objects/SceneObject.h"
#include "engine/objects/Scenes.h"

class DeveloperCommands;
class Texture;

// The top-level component. It boots behind the splash and load screens, one step per frame, then each frame updates the
// current scene and the global managers in order.
//
// It is implemented in three files: Game.cpp (the frame, back key, pause), GameBoot.cpp (the boot and the splash) and
// GameScenes.cpp (scene loading).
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

  static Game* Instance() { return s_Instance.Get(); }  // null before the main scene is loaded
  static bool IsInstanced() { return bool(s_Instance); }

  Game();
  ~Game() override;
  void OnCreate() override;
  void OnStep() override;
  void OnLateStep() override;
  void OnGui() override;
  void OnPause(bool paused) override;
  int GetStepOrder() const override { return eOrderApplication; }

  GameState GetState() const { return m_GameState; }
  bool IsProfileLoaded() const { return m_GameState > eGameState_LoadProfile; }
  bool IsCloudSyncDone() const { return m_GameState > eGameState_WaitForABTestSync; }
  bool SceneLoaded() const { return m_SceneLoaded; }
  bool ShouldLoadScreenBeVisible() const { return m_showloading; }
  static bool IsEditModeActive();  // whether all cheats for laying out a village are on
  void HandleAndroidBackButton(const std::string& defaultMenuName);

  // ---- scenes ----
  const SceneInfo* GetSceneInfo(SceneID id) const;
  const SceneInfo* GetSceneInfo(std::string_view sceneName) const;
  const SceneInfo* GetCurrentSceneInfo() const { return m_CurrentScene; }
  SceneID GetCurrentSceneID() const { return IdOf(m_CurrentScene); }
  SceneID GetPreviousSceneID() const { return IdOf(m_PreviousScene); }
  SceneID GetLoadingSceneID() const { return IdOf(m_LoadingScene); }
  bool IsLoadingScene() const { return m_LoadingScene != nullptr; }
  bool IsLoadPending() const { return m_GameState == eLoadSubScene; }
  SceneController* GetSceneController(SceneID id) const;
  SceneController* GetCurrentSceneController() const {
    return m_CurrentScene ? m_CurrentScene->m_Controller.get() : nullptr;
  }
  static void SetFirstScene(SceneID id) { s_FirstScene = id; }
  std::string GetSubSceneRootName() const;  // the path of the current scene's root; "" without one
  SceneObject* GetMainSceneCamera();
  void SetMainSceneCameraEnabled(bool enabled);

  // Replaces the current scene. Returns false when that scene is already current or another one is loading.
  bool LoadSubScene(SceneID id, bool forceLoadEvenIfIsCurrentScene);

 private:
  // ---- the boot ----
  bool StepBoot();  // false while the player has not granted the permissions; the rest of the frame is then skipped
  void TransitionToLoadScreen();
  void LoadNextDatabase();
  void LoadNextMenuList();
  void EnterFirstScene();
  void StepSubSceneLoad();
  void ProcessInScene();
  void ServeMenus();
  void ShowLoadScreen();
  void ProcessManagers();
  void DrawSplash();

  void SaveBeforePause();
  void QueueReminders();

  // ---- scenes ----
  static SceneID IdOf(const SceneInfo* scene) { return scene ? scene->m_SceneID : eNone; }
  bool LoadPendingSubScene();
  bool PollLoading();  // true once the scene is loaded
  bool UnLoadSubScene(SceneID id);
  void OnSubSceneLoaded();
  void OnSubSceneUnLoaded();

  // ---- for developers ----
  void RegisterDebugMenu();
  void RefreshDebugMenu();

  static inline Ref<Game> s_Instance;
  static inline SceneID s_FirstScene = eInGame;

  std::vector<std::unique_ptr<SceneInfo>> m_Scenes;
  const SceneInfo *m_PreviousScene = nullptr, *m_LoadingScene = nullptr, *m_CurrentScene = nullptr,
                  *m_PendingLoadScene = nullptr;
  bool m_ForceLoadSceneEvenIfIsCurrentScene = false;
  std::shared_ptr<const Scenes::Loading> m_loadLevelAsyncOperation;
  size_t m_NumNodesInMainScene = 0;  // counted before the first sub-scene loads
  Ref<SceneObject> m_MainCamera;
  bool m_SceneLoaded = false;

  GameState m_GameState = eGameState_RequestPermissions;
  int m_StateFrameCounder = 0, m_DatabasesLoadSubstate = 0, m_LoadMenusSubstate = 0;
  int m_AndroidPermissionRequests = 0;  // the number of refused requests
  bool m_showloading = true, m_DesiredShowLoading = true;
  bool m_InitalizedIAP = false;
  std::shared_ptr<Texture> m_LoadingImage;
  double m_TimeOfFirstSplashFrame = -1;  // seconds of real time
  float m_SplashToLoadTransition = 1;    // 1 shows the splash, 0 the load screen

  std::unique_ptr<DeveloperCommands> m_commands;  // null until the menus are loaded
};
