#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

// Ground floor of every sound: samples, and how a row of them is made.

inline constexpr double kRate = 44100;  // samples a second
inline constexpr double kTau = 6.283185307179586;

using Signal = std::vector<float>;

inline int frames(double seconds) { return int(std::lround(seconds * kRate)); }
inline double decibels(double db) { return std::pow(10, db / 20); }
inline double mix(double a, double b, double t) { return a + (b - a) * t; }

// How long a sound is, in samples, and whether its end runs into its beginning.
struct Span {
  int length;
  bool ring;
};

// Calls `step(i)` for every sample. On a ring it first runs in over the last seconds, so that filters and rooms enter
// the first sample exactly as they leave the last one.
template <class Step>
Signal render(Span span, Step step) {
  Signal out(size_t(span.length));
  if (span.ring)
    for (int i = std::max(0, span.length - frames(3)); i < span.length; ++i) step(i);
  for (int i = 0; i < span.length; ++i) out[size_t(i)] = float(step(i));
  return out;
}
