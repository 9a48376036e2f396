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
  void OfferReward();
  static int s_count;
  bool m_ObstacleCounted = false;
};

// Grows obstacles back where some were cleared, one after each pause, while there are few.
class ObstacleManager {
 public:
  void AddObstacleSpawnPoint(const Building& obstacle);  // one for each cell below it
  // Shown and paid out by a popup, as soon as nothing else is up.
  void AddReward(std::shared_ptr<const ResourceBundle> reward) { m_Rewards.push_back(std::move(reward)); }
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
  Json m_JSONObstacleSpawnLocations;  // made anew when a point was added
  std::vector<std::shared_ptr<const ResourceBundle>> m_Rewards;

  void TryNextSpawnPoint();
  void ShowReward();
};
