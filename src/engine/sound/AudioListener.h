#pragma once
#include "engine/objects/Component.h"

// The ears, at its object's place. One is enough; of several the last one made counts.
class AudioListener : public Component {
 public:
  void OnCreate() override;
};
