/*
 * Turns one shared 64-bit state into integers, floats and points, so each draw advances the same
 * sequence and the order of calls decides the results.
 */
#include "engine/base/Random.h"

// SplitMix64, which is fast and gives the same sequence on all platforms.
static uint64_t s_state = 1;

static uint64_t next() {
  uint64_t z = s_state += 0x9e3779b97f4a7c15ull;
  z = (z ^ (z >> 30)) * 0xbf58476d1ce4e5b9ull;
  z = (z ^ (z >> 27)) * 0x94d049bb133111ebull;
  return z ^ (z >> 31);
}

void Random::Seed(uint64_t seed) { s_state = seed; }

int Random::Range(int from, int below) {
  if (below <= from) return from;
  // The span is computed in 64 bits, since -2000000000 to 2000000000 would overflow an int.
  return int(from + int64_t(next() % uint64_t(int64_t(below) - from)));
}

float Random::Range(float from, float to) {
  if (!(to > from)) return from;
  const double fraction = double(next() >> 32) / 4294967295.0;
  return float(from + (double(to) - from) * fraction);
}

Vector3 Random::InsideUnitSphere() {
  for (;;) {
    const Vector3 point{Range(-1.f, 1.f), Range(-1.f, 1.f), Range(-1.f, 1.f)};
    if (point.x * point.x + point.y * point.y + point.z * point.z <= 1) return point;
  }
}
