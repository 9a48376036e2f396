#pragma once
#include <vector>

#include "engine/base/Maths.h"

// A smooth curve through a row of points.
class Spline {
 public:
  void SetPoints(const std::vector<Vector3>& points);
  void AddPoint(Vector3 point);
  void Clear() { m_Points.clear(); }
  int GetNumPoints() const { return int(m_Points.size()); }  // with both ends twice
  const Vector3& GetPoint(int index) const { return m_Points[size_t(index)]; }

  // `numSamples` points in even steps from the start; the very end is not among them.
  void Approximate(int numSamples, std::vector<Vector3>& toPopulate) const;
  // The point at `t`, from 0 up to but not including 1. Zero for less than four points.
  Vector3 InterpolatePoint(float t) const;

 private:
  float GetKnot(int i) const;
  std::vector<Vector3> m_Points;
};
