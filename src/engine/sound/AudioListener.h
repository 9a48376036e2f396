#pragma once
#include "engine/objects/Component.h"

// The listener for positional audio, at its object's position. If there are several, the newest one is used.
class AudioListener : public Component {
 public:
  void OnCreate() override;
};
