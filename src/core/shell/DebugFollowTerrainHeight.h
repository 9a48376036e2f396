#pragma once
#include "engine/objects/SceneObject.h"

// A debugging aid that keeps its object at terrain height.
class DebugFollowTerrainHeight : public Component {
 public:
  void OnStep() override;
};
