/*
 * Switches between sub-scenes, one at a time, next to a main scene that stays. LoadSubScene just
 * notes the request and changes the game state; LoadPendingSubScene then removes the old scene and
 * starts the asynchronous load, and PollLoading finishes it. A scene passes from
 * m_PendingLoadScene through m_LoadingScene to m_CurrentScene, and m_loadLevelAsyncOperation is
 * set while a load is running.
 */
#include <algorithm>
#include <utility>

#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/Game.h"
#include "engine/app/Device.h"
#include "engine/base/Log.h"
#include "engine/files/Resources.h"

namespace {

// The name of a scene's root object while it loads. Afterwards the name of the scene is appended.
constexpr const char* kSubSceneRoot = "SceneRoot";

// A scene file named "Village" gives "/SceneRoot_Village". The leading slash is for Scenes::Find
// and is cut off when the root is named.
std::string rootPath(const SceneInfo& scene) { return std::string("/") + kSubSceneRoot + "_" + scene.m_FileName; }

}  // namespace

// The result belongs to m_Scenes and is null for an unknown ID.
const SceneInfo* Game::GetSceneInfo(SceneID id) const {
  const auto found =
      std::find_if(m_Scenes.begin(), m_Scenes.end(), [id](auto& scene) { return scene->m_SceneID == id; });
  return found == m_Scenes.end() ? nullptr : found->get();
}

const SceneInfo* Game::GetSceneInfo(std::string_view sceneName) const {
  const auto found =
      std::find_if(m_Scenes.begin(), m_Scenes.end(), [&](auto& scene) { return scene->m_FileName == sceneName; });
  return found == m_Scenes.end() ? nullptr : found->get();
}

SceneController* Game::GetSceneController(SceneID id) const {
  const SceneInfo* scene = GetSceneInfo(id);
  return scene ? scene->m_Controller.get() : nullptr;
}

std::string Game::GetSubSceneRootName() const { return GetCurrentSceneID() == eNone ? "" : rootPath(*m_CurrentScene); }

SceneObject* Game::GetMainSceneCamera() {
  // The camera is looked up by path again whenever the kept reference is empty.
  if (!m_MainCamera) m_MainCamera = Scenes::Find("AppRoot/MainSceneCamera");
  return m_MainCamera.Get();
}

void Game::SetMainSceneCameraEnabled(bool enabled) {
  if (SceneObject* camera = GetMainSceneCamera()) camera->SetActive(enabled);
}

// True means that the request was accepted, not that the scene is loaded. A request that has not
// started yet is replaced by a later one, while a running load makes it fail.
bool Game::LoadSubScene(SceneID id, bool forceLoadEvenIfIsCurrentScene) {
  m_DesiredShowLoading = true;
  const SceneInfo* scene = GetSceneInfo(id);
  if (!scene) return false;
  if (m_loadLevelAsyncOperation) {
    logError("GameRoot:LoadSubScene - Cannot load SubScene as another scene is already loading!");
    return false;
  }
  if (scene == m_CurrentScene && !forceLoadEvenIfIsCurrentScene) {
    logInfo("GameRoot:LoadSubScene - SubScene is already " + scene->m_FileName + ", ignoring");
    return false;
  }
  m_ForceLoadSceneEvenIfIsCurrentScene = forceLoadEvenIfIsCurrentScene;
  m_PendingLoadScene = scene;
  m_GameState = eLoadSubScene;
  return true;
}

bool Game::LoadPendingSubScene() {
  // Taking the request out first makes StepSubSceneLoad poll from the next step on instead of
  // starting again.
  const SceneInfo* scene = std::exchange(m_PendingLoadScene, nullptr);
  if (!scene || m_loadLevelAsyncOperation) return false;
  // Zero means not counted yet. The count is taken before the first sub-scene is added, so that
  // PollLoading can subtract it.
  if (m_NumNodesInMainScene == 0) {
    m_NumNodesInMainScene = Scenes::GetObjectCount();
    logInfo("GameRoot:LoadSubScene - Num nodes in main scene is " + std::to_string(m_NumNodesInMainScene));
  }
  // The old scene goes first. On a forced reload of the same scene, two roots would otherwise end
  // up with the same name.
  if (m_CurrentScene) UnLoadSubScene(m_CurrentScene->m_SceneID);
  logInfo("GameRoot:LoadSubScene - Loading new SubScene " + scene->m_FileName + " | Async:True");
  m_loadLevelAsyncOperation = Scenes::LoadAdditive(scene->m_FileName);
  m_LoadingScene = scene;
  return true;
}

// Returns true when no load is running, which includes the case that none was started.
bool Game::PollLoading() {
  if (!m_loadLevelAsyncOperation) return true;
  if (!m_loadLevelAsyncOperation->done) return false;
  // A failed load aborts the program here. m_LoadingScene still names the scene, since it is
  // cleared further down.
  if (m_loadLevelAsyncOperation->failed) Device::AbortWithoutData("Scenes/" + m_LoadingScene->m_FileName + ".objects");
  SceneObject* root = m_loadLevelAsyncOperation->root.Get();
  // Without the expected root the operation stays set, so the next step checks again.
  if (!root || root->GetName() != kSubSceneRoot) return false;
  m_loadLevelAsyncOperation = nullptr;
  m_CurrentScene = std::exchange(m_LoadingScene, nullptr);
  logInfo("GameRoot: Async Load Location " + m_CurrentScene->m_FileName + " Complete. Num nodes in location is " +
          std::to_string(Scenes::GetObjectCount() - m_NumNodesInMainScene));
  // The new name lets UnLoadSubScene find this root and frees the plain name for the next scene
  // that loads.
  root->SetName(rootPath(*m_CurrentScene).substr(1));
  OnSubSceneLoaded();
  return true;
}

void Game::OnSubSceneLoaded() {
  if (MenuRoot* menus = MenuRoot::Instance()) menus->SetVisible(true);
  // The controller is found through the current scene, which PollLoading has set before this call.
  if (SceneController* controller = GetCurrentSceneController()) controller->Begin();
  m_SceneLoaded = true;
}

bool Game::UnLoadSubScene(SceneID id) {
  const SceneInfo* scene = GetSceneInfo(id);
  if (id == eNone || !scene) return false;
  // The controller ends while the objects of its scene still exist.
  scene->m_Controller->End();
  SceneObject* root = Scenes::Find(rootPath(*scene));
  if (!root) {
    logError("GameRoot:UnLoadSubScene - Could not find exisiting scene root " + rootPath(*scene));
    return false;
  }
  logInfo("GameRoot:UnLoadSubScene - Deleting existing sub scene");
  root->Destroy();
  m_PreviousScene = std::exchange(m_CurrentScene, nullptr);
  SetMainSceneCameraEnabled(true);
  OnSubSceneUnLoaded();
  return true;
}

void Game::OnSubSceneUnLoaded() {
  m_SceneLoaded = false;
  // Releasing comes after the root was destroyed, when the scene's resources may have lost their
  // last user.
  Resources::ReleaseUnused();
  if (MenuRoot* menus = MenuRoot::Instance()) {
    menus->StartMenu("null");
    menus->SetVisible(true);
  }
}
