#pragma once
#include <vector>

#include "engine/base/Maths.h"
#include "engine/files/Json.h"

class Building;

// Grows new obstacles on ground that was cleared: one per interval, while there are fewer than a minimum.
class ObstacleManager {
 public:
  void AddObstacleSpawnPoint(const Building& obstacle);  // adds each cell of its footprint

  void Process();  // once a frame
  void Reset();
  void Serialize(Json& object);
  void DeSerialize(const Json& token);

 private:
  void StartAttempt();
  void TryNextSpawnPoint();

  static constexpr int MAX_ATTEMTPS_PER_FRAME = 1;
  int m_SpawnIndex = 0;     // the spawn point to try next
  int m_SpawnAttempts = 0;  // the number of spawn points still to try
  bool m_AttemptingToSpawn = false;
  int64_t m_TimeOfNextSpawn = 0;  // game time
  std::vector<Vector3> m_ObstacleSpawnLocations;
  Json m_JSONObstacleSpawnLocations;  // the saved form of the spawn points; missing after a change
};
