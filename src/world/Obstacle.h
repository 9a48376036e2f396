#pragma once
#include "world/Building.h"

// Dead trees, tufts and small trees that clutter the island. Clearing one may hold a small reward, and its ground can
// grow a new one.
class Obstacle : public Building {
 public:
  static int ObstacleCount() { return s_count; }

  void OnStart() override;
  void OnDestroy() override;
  void OnRemove() override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  void AddBuildCompleteAlert() override {}
  bool ShowPlotMarkerWhenSelected() const override { return true; }

 private:
  static int s_count;
  bool m_ObstacleCounted = false;
};

// Grows obstacles back where some were cleared, one after each pause, while there are few.
class ObstacleManager {
 public:
  void AddObstacleSpawnPoint(const Building& obstacle);  // one for each cell below it
  void Process();
  void Reset();
  void Serialize(Json& object);
  void DeSerialize(const Json& token);

 private:
  static constexpr int MAX_ATTEMTPS_PER_FRAME = 1;
  int m_SpawnIndex = 0, m_SpawnAttempts = 0;
  bool m_AttemptingToSpawn = false;
  int64_t m_TimeOfNextSpawn = 0;
  std::vector<Vector3> m_ObstacleSpawnLocations;
  Json m_JSONObstacleSpawnLocations;
};
