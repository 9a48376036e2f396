#pragma once
#include "engine/objects/SceneObject.h"

// Hides a helper object at run time. Its colliders stay active.
class HiddenObject : public Component {
 public:
  void OnStart() override;
};
