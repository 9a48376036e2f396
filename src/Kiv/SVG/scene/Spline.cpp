/*
 * Computes a smooth curve through a row of points, with t running from 0 to 1 over the whole row.
 * A span is shaped by its two end points and one neighbour on either side, which is why SetPoints
 * repeats the first and last point.
 */
#include "Kiv/SVG/scene/Spline.h"

#include <algorithm>
#include <limits>

void Spline::SetPoints(const std::vector<Vector3>& points) {
  m_Points = points;
  if (points.empty()) return;
  m_Points.insert(m_Points.begin(), points.front());
  m_Points.push_back(points.back());
}

void Spline::Approximate(int numSamples, std::vector<Vector3>& toPopulate) const {
  toPopulate.clear();
  for (int i = 0; i < numSamples; i++) InterpolatePoint(float(i) / float(numSamples), toPopulate.emplace_back(0.f));
}

// Evaluates the curve by repeated linear interpolation between four points.
int Spline::InterpolatePoint(float t, Vector3& vert) const {
  const int spans = GetNumPoints() - 3;
  if (spans < 1) return 0;
  // Three points become five and give two spans. At t = .5, low is 1, and the span runs from knot
  // 2 at .5 to knot 3 at 1. The clamp keeps t = 1 in the last span.
  const int low = std::clamp(toInt(float(spans) * t), 0, spans - 1);
  const auto between = [&](int from, int to, Vector3 p0, Vector3 p1) {
    return Lerp(t, GetKnot(low + from), GetKnot(low + to), p0, p1);
  };
  const auto line = [&](int from) { return between(from, from + 1, GetPoint(low + from), GetPoint(low + from + 1)); };
  const Vector3 middle = line(1);
  vert = between(1, 2, between(0, 2, line(0), middle), between(1, 3, middle, line(2)));
  return low + 1;
}

float Spline::GetKnot(int i) const {
  const int count = GetNumPoints();
  // The repeated end points get knots outside 0 to 1, so neighbouring knots differ and Lerp does
  // not divide by zero.
  if (i == 0) return -1;
  if (i > 0 && i <= count - 2) return float(i - 1) / float(count - 3);
  return i == count - 1 ? 2 : std::numeric_limits<float>::max();
}

Vector3 Spline::Lerp(float t, float a0, float a1, Vector3 p0, Vector3 p1) {
  const float f = (a1 - t) / (a1 - a0);
  return p0 * f + p1 * (1 - f);
}
