#include "quests/alerts/GameAlertManager.h"

// STAND-IN: neutral answers until this class is built.
GameAlertManager& GameAlertManager::Instance() {
  static GameAlertManager instance;
  return instance;
}
void GameAlertManager::Process() {}
void GameAlertManager::AddAlert(const std::string&, const std::string&, const Ref<SceneObject>&) {}
void GameAlertManager::AddAlert(const std::string&, const Ref<Building>&) {}
void GameAlertManager::AddPriorityAlert(const std::string&, const std::string&, const Ref<SceneObject>&) {}
