#pragma once
#include <algorithm>
#include <cmath>
#include <vector>

// Basic definitions for sample data.

inline constexpr double kRate = 44100;  // samples a second
inline constexpr double kTau = 6.283185307179586;

using Signal = std::vector<float>;

inline int frames(double seconds) { return int(std::lround(seconds * kRate)); }
inline double decibels(double db) { return std::pow(10, db / 20); }
inline double mix(double a, double b, double t) { return a + (b - a) * t; }

// The length of a sound in samples, and whether it is played as a seamless loop.
struct Span {
  int length;
  bool loops;
};

// Generates a signal by calling `step(i)` for every sample. For a loop, the last three seconds are first run without
// output, so that filters and reverbs have the same state at the first sample as after the last one.
template <class Step>
Signal render(Span span, Step step) {
  Signal out(size_t(span.length));
  if (span.loops)
    for (int i = std::max(0, span.length - frames(3)); i < span.length; ++i) step(i);
  for (int i = 0; i < span.length; ++i) out[size_t(i)] = float(step(i));
  return out;
}
