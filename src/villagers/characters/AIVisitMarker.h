#pragma once
#include "engine/objects/ComponentTypes.h"

// A spot where a villager stands when visiting what it belongs to: a building, the fishing boat. Templates place
// several, so that a crew spreads.
class AIVisitMarker : public Component {
 public:
  void OnStart() override;  // hides any placeholder model used to position it
};
