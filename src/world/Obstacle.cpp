#include "world/Obstacle.h"

#include <cmath>

#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/GameCheats.h"
#include "core/framework/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/EconomyDatabase.h"
#include "economy/ResourceBundle.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "engine/base/Random.h"

int Obstacle::s_count = 0;

// ---- one obstacle ----

void Obstacle::OnStart() {
  Building::OnStart();
  if (m_ObstacleCounted) return;
  m_ObstacleCounted = true;
  s_count++;
}

void Obstacle::OnDestroy() {
  Building::OnDestroy();
  if (m_ObstacleCounted) s_count--;
  m_ObstacleCounted = false;
}

void Obstacle::OnRemove() {
  Building::OnRemove();
  GameWorld* world = GameWorld::GetInstance();
  // A world that is put away clears no ground and owes no reward.
  if (m_BuildState == eBuildState_NotPlaced || !world || world->IsUnloading()) return;
  world->GetObstacleManager().AddObstacleSpawnPoint(*this);
  OfferReward();
  StatsManager::Instance().AddToStat(StatsManager::StatID_ObstacleRemoved, 1, this);
  StatsManager::Instance().AddToStat(StatsManager::StatID_SpaceCleared, std::floor(m_GridSize.x * m_GridSize.y));
}

void Obstacle::OfferReward() {
  const EconomyLevelData* row = GetEconomyData();
  if (GameCheats::CAN_REMOVE_ANYTHING || m_BuildState != eBuildState_RemoveCompleteWaitingForHarvest || !row ||
      (row->m_RemovalRewardCoins <= 0 && row->m_RemovalRewardPremium <= 0))
    return;
  const int chance = SettingsDatabase::Instance().GetIntSetting("OBSTACLE_REWARD_CHANCE_PERCENTAGE");
  const bool isFirst = StatsManager::Instance().GetStat(StatsManager::StatID_ObstacleRemoved) == 0;
  if (Random::Range(0, 101) <= 100 - chance && !isFirst) return;
  auto reward = std::make_shared<ResourceBundle>();
  reward->m_Coins = row->m_RemovalRewardCoins;
  reward->m_Premium = row->m_RemovalRewardPremium;
  GameWorld::GetInstance()->GetObstacleManager().AddReward(std::move(reward));
}

// ---- growing back ----

static constexpr std::array kObstacles{"DeadTree", "GrassTuft", "ATree_1x1", "BTree_1x1", "CTree_1x1"};

void ObstacleManager::AddObstacleSpawnPoint(const Building& obstacle) {
  const Vector3 middle = obstacle.GetPosition();
  const Vector2 reach = (obstacle.GetGridSize() - Vector2(1)) / 2.f;
  for (float x = middle.x - reach.x; x <= middle.x + reach.x; x++)
    for (float z = middle.z - reach.y; z <= middle.z + reach.y; z++)
      m_ObstacleSpawnLocations.push_back({x, middle.y, z});
  m_JSONObstacleSpawnLocations = {};
}

void ObstacleManager::Process() {
  ShowReward();
  if (!m_AttemptingToSpawn) {
    const int64_t now = GameClock::GetGameTime();
    if (now < m_TimeOfNextSpawn) return;
    const SettingsDatabase& settings = SettingsDatabase::Instance();
    m_TimeOfNextSpawn = now + settings.GetIntSetting("ObstaclesSpawnCooldownSecs");
    if (Obstacle::ObstacleCount() >= settings.GetIntSetting("ObstaclesMinCount") || m_ObstacleSpawnLocations.empty())
      return;
    m_AttemptingToSpawn = true;
    m_SpawnAttempts = int(m_ObstacleSpawnLocations.size());
    m_SpawnIndex = Random::Range(0, m_SpawnAttempts);
    return;
  }
  for (int i = 0; i < MAX_ATTEMTPS_PER_FRAME; i++) TryNextSpawnPoint();
  if (m_SpawnAttempts <= 0) m_AttemptingToSpawn = false;
}

void ObstacleManager::TryNextSpawnPoint() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world || m_ObstacleSpawnLocations.empty()) {
    m_SpawnAttempts = 0;
    return;
  }
  m_SpawnIndex %= int(m_ObstacleSpawnLocations.size());
  const Vector3 place = m_ObstacleSpawnLocations[size_t(m_SpawnIndex)];
  if (!world->IsFreeForWildGrowth(place)) {
    m_SpawnIndex++;
    m_SpawnAttempts--;
    return;
  }
  const char* id = kObstacles[size_t(Random::Range(0, int(kObstacles.size())))];
  if (Building* obstacle = world->SpawnBuilding(id, place)) {
    obstacle->SetPlacedByPlayer(false);
    obstacle->ConfirmPlacement();
    m_AttemptingToSpawn = false;
  }
}

// ---- rewards: one popup at a time, none forgotten ----

void ObstacleManager::ShowReward() {
  MenuRoot* menus = MenuRoot::Instance();
  if (m_Rewards.empty() || !menus || menus->IsPopupQueued() || menus->IsPopupShown()) return;
  MenuLayerScavengePopup::SetData(m_Rewards.front());
  m_Rewards.erase(m_Rewards.begin());
  menus->QueuePopup("MenuLayerScavengePopup");
}

// ---- saving ----

void ObstacleManager::Reset() {
  m_ObstacleSpawnLocations.clear();
  m_JSONObstacleSpawnLocations = {};
  m_AttemptingToSpawn = false;
}

void ObstacleManager::Serialize(Json& object) {
  if (m_JSONObstacleSpawnLocations.IsMissing()) {
    m_JSONObstacleSpawnLocations = Json::Array();
    for (const Vector3& place : m_ObstacleSpawnLocations) {
      Json point = Json::Object();
      point.Set("x", place.x).Set("y", place.y).Set("z", place.z);
      m_JSONObstacleSpawnLocations.Add(std::move(point));
    }
    m_JSONObstacleSpawnLocations.KeepText();
  }
  object.Set("Spawns", m_JSONObstacleSpawnLocations);
  object.Set("NextSpawn", m_TimeOfNextSpawn);
}

void ObstacleManager::DeSerialize(const Json& token) {
  m_JSONObstacleSpawnLocations = {};
  if (const Json& spawns = token["Spawns"]; spawns.IsArray())
    for (const auto& [name, point] : spawns.Members())
      m_ObstacleSpawnLocations.push_back({point["x"].AsFloat(), point["y"].AsFloat(), point["z"].AsFloat()});
  m_TimeOfNextSpawn = token["NextSpawn"].AsInt64(m_TimeOfNextSpawn);
}
