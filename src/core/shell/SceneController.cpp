#include "core/shell/SceneController.h"

#include "Kiv/Menus/MenuRoot.h"
#include "core/shell/Game.h"
#include "core/shell/GameWorld.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/objects/Scenes.h"
#include "presentation/camera/LODManager.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"

void SceneController::Begin() {
  m_NextScene = eNone;
  m_SceneRoot = Scenes::Find(Game::Instance()->GetSubSceneRootName());
}

void SceneController::Process() {
  if (m_NextScene != eNone) Game::Instance()->LoadSubScene(m_NextScene, false);
}

static SceneControllerInGame* s_this = nullptr;
SceneControllerInGame::SceneControllerInGame() { s_this = this; }
SceneControllerInGame* SceneControllerInGame::Instance() { return s_this; }

void SceneControllerInGame::Begin() {
  SceneController::Begin();
  if (GameWorld* world = GameWorld::GetInstance()) world->LoadPlayersDefaultSaveGame();
  m_LoadingGraceFrames = 5;
  MenuRoot* menus = MenuRoot::Instance();
  if (menus) menus->TextureLoadTransition({"Menus"}, Page::HUD, "");
  for (Camera* camera : Scenes::FindAll<Camera>()) camera->SetEnabled(true);
  if (menus) menus->StartMenu(Page::HUD);
}

bool SceneControllerInGame::ShouldShowLoading() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!world || world->ShouldShowLoading() || QuestManager::Instance().ShouldShowLoading()) return true;
  const bool isQualityOpen = !LODManager::Instance().IsSettled();
  if (m_LoadingGraceFrames >= 1) return --m_LoadingGraceFrames > 0 || isQualityOpen;
  return isQualityOpen || SceneController::ShouldShowLoading();
}
