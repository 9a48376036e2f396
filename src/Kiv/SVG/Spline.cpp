/*
 * Evaluates a curve that passes through its points by repeated linear mixing of the four points
 * around t. SetPoints doubles both ends so that the first and the last span have four points too,
 * and GetKnot gives the t at which each stored point is reached.
 */
#include "Kiv/SVG/Spline.h"

#include <algorithm>
#include <array>
#include <limits>

namespace {

// Not held to the two ends, between which the factors of a curve do not stay.
Vector3 mix(float t, float a0, float a1, Vector3 p0, Vector3 p1) {
  const float f = (a1 - t) / (a1 - a0);
  return p0 * f + p1 * (1 - f);
}

}  // namespace

void Spline::SetPoints(const std::vector<Vector3>& points) {
  m_Points = points;
  if (points.empty()) return;
  m_Points.insert(m_Points.begin(), points.front());
  m_Points.push_back(points.back());
}

void Spline::AddPoint(Vector3 point) { m_Points.push_back(point); }

void Spline::Approximate(int numSamples, std::vector<Vector3>& toPopulate) const {
  toPopulate.clear();
  for (int i = 0; i < numSamples; i++) toPopulate.push_back(InterpolatePoint(float(i) / float(numSamples)));
}

// Three given points are stored as five, with the knots -1, 0, .5, 1 and 2.
float Spline::GetKnot(int i) const {
  const int count = GetNumPoints();
  if (i == 0) return -1;
  if (i <= count - 2) return float(i - 1) / float(count - 3);
  return i == count - 1 ? 2 : std::numeric_limits<float>::max();
}

Vector3 Spline::InterpolatePoint(float t) const {
  const int spans = GetNumPoints() - 3;
  if (spans < 1) return Vector3(0);
  // With two spans, t = .75 gives span 1, which uses points 1 to 4.
  const int low = std::clamp(int(float(spans) * t), 0, spans - 1);
  std::array<Vector3, 4> work;
  for (int j = 0; j < 4; j++) work[size_t(j)] = GetPoint(low + j);
  const auto knot = [&](int i) { return GetKnot(low + i); };
  for (int j = 0; j < 3; j++) work[size_t(j)] = mix(t, knot(j), knot(j + 1), work[size_t(j)], work[size_t(j) + 1]);
  // work[2] goes first because both mixes need the old work[1].
  work[2] = mix(t, knot(1), knot(3), work[1], work[2]);
  work[1] = mix(t, knot(0), knot(2), work[0], work[1]);
  return mix(t, knot(1), knot(2), work[1], work[2]);
}
