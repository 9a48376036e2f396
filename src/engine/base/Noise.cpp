/*
 * Derives repeatable numbers from integer hashes of positions, and from a sequence whose state
 * each draw advances.
 */
#include "engine/base/Noise.h"

#include <algorithm>
#include <cmath>

constexpr float kFrom24Bits = 1.f / 16777216;  // scales a 24-bit integer to 0..1

float hashPosition(float x, float z) {
  const auto rounded = [](float v) { return uint32_t(int(std::round(v * 64))); };
  // A float holds 24-bit integers exactly; scaling all 32 bits could round up to 1.
  return float(hashBits(rounded(x) * 7919u ^ rounded(z) * 104729u) >> 8) * kFrom24Bits;
}

float RandomSequence::Unit() {
  // These shifts would leave a state of zero at zero for ever, which is why the constructor sets
  // the lowest bit.
  m_state ^= m_state << 13;
  m_state ^= m_state >> 17;
  m_state ^= m_state << 5;
  return float(m_state >> 8) * kFrom24Bits;
}

float RandomSequence::Between(float from, float to) { return from + (to - from) * Unit(); }

int RandomSequence::Below(int count) {
  const int chosen = int(Unit() * float(count));
  // For a large count the product can round up to `count` itself.
  return count < 2 ? 0 : std::min(chosen, count - 1);
}

float valueNoise(float x, float y, uint32_t seed) {
  const int column = int(std::floor(x)), row = int(std::floor(y));
  const auto eased = [](float t) { return t * t * (3 - 2 * t); };
  const auto mixed = [](float a, float b, float t) { return a + (b - a) * t; };
  const auto corner = [&](int i, int j) {
    const uint32_t bits = uint32_t(column + i) * 73856093u ^ uint32_t(row + j) * 19349663u ^ seed * 83492791u;
    return float(hashBits(bits) >> 8) * kFrom24Bits;
  };
  const float u = eased(x - float(column)), v = eased(y - float(row));
  return mixed(mixed(corner(0, 0), corner(1, 0), u), mixed(corner(0, 1), corner(1, 1), u), v);
}

float fractalNoise(float x, float y, uint32_t seed, int octaves) {
  float amplitude = .5f, sum = 0, total = 0;
  for (int i = 0; i < octaves; i++) {
    sum += amplitude * valueNoise(x, y, seed + uint32_t(i));
    total += amplitude;
    amplitude *= .5f;
    // Without the offset, the origin would be a grid corner in every octave.
    x = x * 2.03f + 17.1f;
    y = y * 2.03f + 9.7f;
  }
  // Four octaves weigh 0.9375 in total, so the division restores the range 0..1. `octaves` must be
  // at least 1.
  return sum / total;
}
