/*
 * Remembers the cells of cleared obstacles and from time to time grows a random new obstacle on
 * one of them. Process first waits for the cooldown, and then, in later frames, tries the points
 * one after another from a random start, until one grows or all were blocked. Points stay in the
 * list after use, so the same ground can grow again. The list and the next spawn time go into the
 * save.
 */
#include "world/ObstacleManager.h"

#include <algorithm>
#include <array>

#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Random.h"
#include "world/Obstacle.h"

static constexpr std::array kObstacles{"DeadTree", "GrassTuft", "ATree_1x1", "BTree_1x1", "CTree_1x1"};

void ObstacleManager::AddObstacleSpawnPoint(const Building& obstacle) {
  const Vector3 middle = obstacle.GetPosition();
  // A footprint of 3 by 1 has a reach of 1 and 0, so around x = 10 it gives the points 9, 10 and
  // 11 in a single row.
  const Vector2 reach = (obstacle.GetGridSize() - Vector2(1)) / 2.f;
  for (float x = middle.x - reach.x; x <= middle.x + reach.x; x++)
    for (float z = middle.z - reach.y; z <= middle.z + reach.y; z++)
      m_ObstacleSpawnLocations.push_back({x, middle.y, z});
  m_JSONObstacleSpawnLocations = {};
}

// ---- spawning ----

void ObstacleManager::Process() {
  if (!m_AttemptingToSpawn) {
    StartAttempt();
    return;
  }
  for (int i = 0; i < MAX_ATTEMTPS_PER_FRAME; i++) TryNextSpawnPoint();
  if (m_SpawnAttempts <= 0) m_AttemptingToSpawn = false;
}

void ObstacleManager::StartAttempt() {
  const int64_t now = GameClock::GetGameTime();
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const int64_t afterCooldown = now + settings.GetIntSetting("ObstaclesSpawnCooldownSecs");
  // With a cooldown of 300 at time 1000, a stored time of 9000 is lowered to 1300, while 1200 is
  // kept.
  m_TimeOfNextSpawn = std::min(m_TimeOfNextSpawn, afterCooldown);  // in case the device's clock was set back
  if (now < m_TimeOfNextSpawn) return;
  // Set before the checks below, so a world with enough obstacles is looked at again only after
  // another cooldown.
  m_TimeOfNextSpawn = afterCooldown;
  if (Obstacle::ObstacleCount() >= settings.GetIntSetting("ObstaclesMinCount") || m_ObstacleSpawnLocations.empty())
    return;
  m_AttemptingToSpawn = true;
  m_SpawnAttempts = int(m_ObstacleSpawnLocations.size());
  m_SpawnIndex = Random::Range(0, m_SpawnAttempts);
}

void ObstacleManager::TryNextSpawnPoint() {
  GameWorld& world = *GameWorld::GetInstance();
  const Vector3 position = m_ObstacleSpawnLocations[size_t(m_SpawnIndex)];
  if (!world.IsFreeForWildGrowth(position)) {
    m_SpawnIndex = (m_SpawnIndex + 1) % int(m_ObstacleSpawnLocations.size());
    m_SpawnAttempts--;
    return;
  }
  const char* id = kObstacles[size_t(Random::Range(0, int(kObstacles.size())))];
  if (Building* obstacle = world.SpawnBuilding(id, position)) {
    obstacle->SetPlacedByPlayer(false);
    obstacle->ConfirmPlacement();
    m_AttemptingToSpawn = false;
  }
}

// ---- saving ----

void ObstacleManager::Reset() {
  m_ObstacleSpawnLocations.clear();
  m_JSONObstacleSpawnLocations = {};
  // A running attempt would go on to index the emptied list.
  m_AttemptingToSpawn = false;
}

void ObstacleManager::Serialize(Json& object) {
  if (m_JSONObstacleSpawnLocations.IsMissing()) {
    m_JSONObstacleSpawnLocations = Json::Array();
    for (const Vector3& position : m_ObstacleSpawnLocations)
      m_JSONObstacleSpawnLocations.Add(Json::Object().Set("x", position.x).Set("y", position.y).Set("z", position.z));
    m_JSONObstacleSpawnLocations.CacheText();
  }
  object.Set("Spawns", m_JSONObstacleSpawnLocations);
  object.Set("NextSpawn", m_TimeOfNextSpawn);
}

// Points are added to those already in the list, so call Reset first when loading into a used
// manager.
void ObstacleManager::DeSerialize(const Json& token) {
  m_JSONObstacleSpawnLocations = {};
  if (const Json& spawns = token["Spawns"]; spawns.IsArray())
    for (const auto& [name, point] : spawns.Members())
      m_ObstacleSpawnLocations.push_back({point["x"].AsFloat(), point["y"].AsFloat(), point["z"].AsFloat()});
  m_TimeOfNextSpawn = token["NextSpawn"].AsInt64(m_TimeOfNextSpawn);
}
