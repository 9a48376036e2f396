/*
 * Counts the living obstacles and rewards the player for clearing them. The count goes up once
 * when an obstacle starts and down when it is destroyed, and a flag on each obstacle keeps the two
 * in step. Clearing one passes its ground on for new growth, may offer a reward and then updates
 * the statistics.
 */
#include "world/Obstacle.h"

#include <cmath>

#include "core/framework/config/GameCheats.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "economy/ResourceBundle.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "engine/base/Random.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "world/ObstacleManager.h"

int Obstacle::s_ObstacleCount = 0;

void Obstacle::OnStart() {
  Building::OnStart();
  if (m_ObstacleCounted) return;
  m_ObstacleCounted = true;
  s_ObstacleCount++;
}

void Obstacle::OnDestroy() {
  Building::OnDestroy();
  if (m_ObstacleCounted) s_ObstacleCount--;
  m_ObstacleCounted = false;
}

void Obstacle::OnRemove() {
  Building::OnRemove();
  GameWorld* world = GameWorld::GetInstance();
  // Obstacles that are removed with the whole world do not count as cleared.
  if (m_BuildState == eBuildState_NotPlaced || !world || world->IsUnloading()) return;
  world->GetObstacleManager().AddObstacleSpawnPoint(*this);
  // Comes before the statistic is raised, because OfferReward takes a count of 0 as the sign of
  // the first clearing.
  OfferReward();
  StatsManager& stats = StatsManager::Instance();
  stats.AddToStat(StatsManager::StatID_ObstacleRemoved, 1, this);
  stats.AddToStat(StatsManager::StatID_SpaceCleared, std::floor(m_GridSize.x * m_GridSize.y));
}

// The first cleared obstacle always gives a reward, later ones only by chance.
void Obstacle::OfferReward() {
  const EconomyLevelData* row = GetEconomyData();
  if (GameCheats::CAN_REMOVE_ANYTHING || m_BuildState != eBuildState_RemoveCompleteWaitingForHarvest || !row ||
      (row->m_RemovalRewardCoins <= 0 && row->m_RemovalRewardPremium <= 0))
    return;
  const int chance = SettingsDatabase::Instance().GetIntSetting("OBSTACLE_REWARD_CHANCE_PERCENTAGE");
  // With a chance of 25 the draw must be above 75, so 76 to 100 win; a chance of 0 can never win.
  const bool isLucky = Random::Range(0, 101) > 100 - chance;
  if (!isLucky && StatsManager::Instance().GetStat(StatsManager::StatID_ObstacleRemoved) > 0) return;
  ResourceBundle reward;
  reward.m_Coins = row->m_RemovalRewardCoins;
  reward.m_Premium = row->m_RemovalRewardPremium;
  MenuLayerScavengePopup::SetData(reward);
}
