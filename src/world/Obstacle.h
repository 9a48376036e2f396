#pragma once
#include "world/Building.h"

// Dead trees, tufts and small trees that clutter the island. Clearing one may turn up something, and its ground can
// grow a new one.
class Obstacle : public Building {
 public:
  static int ObstacleCount() { return s_ObstacleCount; }

  void OnStart() override;
  void OnDestroy() override;
  void OnRemove() override;
  bool UseOffsetCameraWhenSelected() const override { return false; }
  void AddBuildCompleteAlert() override {}
  bool ShowPlotMarkerWhenSelected() const override { return true; }

 private:
  void OfferReward();

  static int s_ObstacleCount;
  bool m_ObstacleCounted = false;
};
