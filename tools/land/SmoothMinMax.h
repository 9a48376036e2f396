#pragma once
#include <algorithm>
#include <cmath>

// The maximum and minimum of two signed distances, blended over `soft` units. They give the union and the intersection
// of two shapes a rounded seam.
inline float smoothMax(float a, float b, float soft) {
  const float near = std::max(soft - std::abs(a - b), 0.f) / soft;
  return std::max(a, b) + near * near * soft * .25f;
}
inline float smoothMin(float a, float b, float soft) { return -smoothMax(-a, -b, soft); }
