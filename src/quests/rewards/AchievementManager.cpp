#include "quests/rewards/AchievementManager.h"

// STAND-IN: neutral answers until this class is built.
AchievementManager& AchievementManager::Instance() {
  static AchievementManager instance;
  return instance;
}
void AchievementManager::Authenticate() {}
void AchievementManager::ReportProgressIfRequired() {}
