#pragma once
#include <algorithm>
#include <cmath>

// Joins two shapes, or takes what they share, with a rounded seam `soft` units wide.
inline float softMax(float a, float b, float soft) {
  const float near = std::max(soft - std::abs(a - b), 0.f) / soft;
  return std::max(a, b) + near * near * soft * .25f;
}
inline float softMin(float a, float b, float soft) { return -softMax(-a, -b, soft); }
