/*
 * Provides the two sources of slow change: curves through given points and seeded random curves.
 * Both join their pieces without kinks.
 */
#include "synthesis/Curve.h"

#include "synthesis/SoundRandom.h"

// Holds the first and last values outside the points. There must be at least one point, and the
// times must increase, because their differences are divisors.
double Curve::operator()(double t) const {
  if (t <= m_points.front().at) return m_points.front().value;
  if (t >= m_points.back().at) return m_points.back().value;
  size_t k = 0;
  while (m_points[k + 1].at < t) ++k;
  const double width = m_points[k + 1].at - m_points[k].at, u = (t - m_points[k].at) / width;
  const double rise = m_points[k + 1].value - m_points[k].value;
  // Slopes are scaled by the width because u runs from 0 to 1.
  const double in = Slope(k) * width, out = Slope(k + 1) * width;
  return m_points[k].value + u * (in + u * (3 * rise - 2 * in - out + u * (in + out - 2 * rise)));
}

double Curve::Slope(size_t k) const {
  if (k == 0 || k + 1 == m_points.size()) return 0;
  const double before = (m_points[k].value - m_points[k - 1].value) / (m_points[k].at - m_points[k - 1].at);
  const double after = (m_points[k + 1].value - m_points[k].value) / (m_points[k + 1].at - m_points[k].at);
  // The harmonic mean stays near the flatter side, so the curve does not overshoot: slopes of 1
  // and 3 give 1.5. Turning points are flat.
  return before * after <= 0 ? 0 : 2 * before * after / (before + after);
}

Signal smoothNoise(Span span, double seconds, uint32_t seed) {
  SoundRandom random(seed);
  const int turns = std::max(3, int(std::lround(span.length / kRate / seconds)));
  std::vector<double> level(size_t(turns) + 1);
  // Alternates between the lower and upper half, so that the curve turns at each level.
  for (int k = 0; k < turns; ++k) level[size_t(k)] = (k % 2 ? 0.5 : 0) + random.Between(0, 0.5);
  level[size_t(turns)] = span.loops ? level[0] : random.Unit();
  Signal out(size_t(span.length));
  for (int i = 0; i < span.length; ++i) {
    const double at = double(i) * turns / span.length;
    const size_t k = size_t(at);
    const double u = at - double(k);
    out[size_t(i)] = float(mix(level[k], level[k + 1], u * u * (3 - 2 * u)));
  }
  return out;
}
