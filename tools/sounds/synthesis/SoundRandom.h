#pragma once
#include <cstdint>

#include "engine/base/Noise.h"

// Random numbers in double precision for sound synthesis. The same seed gives the same sound on every platform, unless
// several arguments of one call draw: compilers evaluate them in different orders.
class SoundRandom {
 public:
  explicit SoundRandom(uint32_t seed) : m_state(hashBits(seed + kStep)) {}

  double Unit() { return hashBits(m_state += kStep) / 4294967296.0; }
  double Between(double low, double high) { return low + (high - low) * Unit(); }
  // A value near `middle`, which deviates from it by at most the fraction `part`.
  double Vary(double middle, double part) {
    const double up = Unit();
    return middle * (1 + part * (up - Unit()));
  }
  int Below(int count) { return int(Unit() * count); }
  uint32_t Seed() { return hashBits(m_state += kStep); }

 private:
  static constexpr uint32_t kStep = 0x9e3779b9u;
  uint32_t m_state;
};

// White noise as a function of the sample index, so that it repeats exactly in a loop.
class WhiteNoise {
 public:
  explicit WhiteNoise(uint32_t seed) : m_seed(hashBits(seed)) {}
  double operator()(int i) const { return hashBits(uint32_t(i) ^ m_seed) / 2147483648.0 - 1; }

 private:
  uint32_t m_seed;
};

// Pink noise: equal energy in every octave.
class PinkNoise {
 public:
  explicit PinkNoise(uint32_t seed) : m_white(seed) {}
  double operator()(int i) {
    const double white = m_white(i);
    m_slow = 0.99765 * m_slow + 0.0990460 * white;
    m_middle = 0.96300 * m_middle + 0.2965164 * white;
    m_quick = 0.57000 * m_quick + 1.0526913 * white;
    return 0.3 * (m_slow + m_middle + m_quick + 0.1848 * white);
  }

 private:
  WhiteNoise m_white;
  double m_slow = 0, m_middle = 0, m_quick = 0;
};
