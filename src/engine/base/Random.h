#pragma once
#include <cstdint>

#include "engine/base/Maths.h"

// Chance for the whole game comes from here, so that one seed gives one day. An empty range gives its lower bound.
class Random {
 public:
  static void Seed(uint64_t seed);

  static int Range(int from, int below);     // `below` itself never comes
  static float Range(float from, float to);  // both ends may come
  static bool Chance(float share) { return Range(0.f, 1.f) < share; }
  static Vector3 InsideUnitSphere();
};
