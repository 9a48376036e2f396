#pragma once
#include <cstdint>

// Deterministic random numbers and noise for the content compiler. They are identical on all platforms and must never
// change, so that a source always compiles to the same island and models. Gameplay uses Random.h.

// An integer hash.
inline uint32_t hashBits(uint32_t bits) {
  bits ^= bits >> 16, bits *= 0x7feb352du;
  bits ^= bits >> 15, bits *= 0x846ca68bu;
  return bits ^ bits >> 16;
}
// Hashes a position to 0..1, at a resolution of 1/64 unit.
float hashPosition(float x, float z);

// A seeded pseudo-random number generator.
class RandomSequence {
 public:
  explicit RandomSequence(uint32_t seed = 1) : m_state(hashBits(seed * 2654435761u + 12345u) | 1u) {}

  float Unit();  // at least 0 and below 1
  float Between(float from, float to);
  float SignedUnit() { return Between(-1, 1); }
  int Below(int count);  // 0 for a count below 2

 private:
  uint32_t m_state;
};

// Smooth noise from 0 to 1 with one cell per unit, and its fractal sum over several octaves.
float valueNoise(float x, float y, uint32_t seed = 0);
float fractalNoise(float x, float y, uint32_t seed, int octaves = 4);
