#pragma once
#include "world/Building.h"

// Sends villagers on trade voyages. There is always exactly one.
class BoatHouse : public Building {
 public:
  static constexpr Vector3 s_DefaultPos{-34, 0.2f, -20};  // where it stands unless the saved world has one
};
