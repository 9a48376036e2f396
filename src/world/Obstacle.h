#pragma once
#include "world/Building.h"

// Dead trees, grass tufts and small trees that the player can clear away. Clearing one may give a reward. New obstacles
// grow where others were cleared.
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
