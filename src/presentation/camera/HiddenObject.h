#pragma once
#include "engine/objects/ComponentTypes.h"

// Hides its object once the game runs: helpers for those who arrange a scene, with colliders that go on counting.
class HiddenObject : public Component {
 public:
  void OnStart() override;
};
