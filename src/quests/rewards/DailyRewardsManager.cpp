#include "quests/rewards/DailyRewardsManager.h"

// STAND-IN: neutral answers until this class is built.
DailyRewardsManager& DailyRewardsManager::Instance() {
  static DailyRewardsManager instance;
  return instance;
}
void DailyRewardsManager::Process() {}
void DailyRewardsManager::Serialize(Json&) const {}
void DailyRewardsManager::DeSerialize(const Json&) {}
bool RewardCrate::OnTap() { return false; }
