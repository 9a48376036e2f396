#pragma once
#include "engine/objects/SceneObject.h"

// Marks a point at which a villager stands when it visits a building or boards the fishing boat. Models have several,
// so that a crew spreads out.
class AIVisitMarker : public Component {
 public:
  void OnStart() override;  // hides the marker's own model, if it has one
};
