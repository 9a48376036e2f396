#pragma once
#include <vector>

#include "engine/base/Maths.h"

// A smooth curve through a row of points.
class Spline {
 public:
  void SetPoints(const std::vector<Vector3>& points);  // duplicates both end points
  void AddPoint(Vector3 point) { m_Points.push_back(point); }
  void Clear() { m_Points.clear(); }
  int GetNumPoints() const { return int(m_Points.size()); }
  int PointsAdded() const { return GetNumPoints(); }
  const Vector3& GetPoint(int index) const { return m_Points[size_t(index)]; }

  // Evaluates `numSamples` points at even steps from t = 0. The end point is not included.
  void Approximate(int numSamples, std::vector<Vector3>& toPopulate) const;
  // Evaluates the curve at `t` in [0, 1) and returns the span's index, from 1. With fewer than four points it returns 0
  // and leaves `vert` unchanged.
  int InterpolatePoint(float t, Vector3& vert) const;
  // The `t` at which the curve passes a point.
  float GetKnot(int i) const;
  // Interpolates from `p0` at t = a0 to `p1` at t = a1, and extrapolates outside that range.
  static Vector3 Lerp(float t, float a0, float a1, Vector3 p0, Vector3 p1);

 private:
  std::vector<Vector3> m_Points;
};
