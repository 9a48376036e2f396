#pragma once
#include "engine/objects/ComponentTypes.h"

// The flames of the camp fire.
class CampFireVFX : public Component {
 public:
  static CampFireVFX* GetInstance() { return nullptr; }
  void TriggerSmallBoostVFX() {}
};
