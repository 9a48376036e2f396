#pragma once
#include <cstdint>

#include "engine/base/Maths.h"

// The source of all gameplay randomness, so that a seed reproduces a run. An empty range gives its lower bound.
class Random {
 public:
  static void Seed(uint64_t seed);
  // Several draws for one call belong in braces or variables, because compilers evaluate arguments in different orders.
  static int Range(int from, int below);     // excludes `below`
  static float Range(float from, float to);  // includes both ends
  static bool Chance(float share) { return Range(0.f, 1.f) < share; }
  static Vector3 InsideUnitSphere();
};
