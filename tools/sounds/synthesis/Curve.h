#pragma once
#include <cstdint>
#include <initializer_list>
#include <vector>

#include "synthesis/Signal.h"

// A smooth curve through points in time, for example a pitch or volume envelope. It is monotonic between two points.
class Curve {
 public:
  struct Point {
    double at, value;
  };

  Curve(std::initializer_list<Point> points) : m_points(points) {}

  double operator()(double t) const;

 private:
  double Slope(size_t k) const;

  std::vector<Point> m_points;
};

// Smooth random values between 0 and 1, which change direction about every `seconds`.
Signal smoothNoise(Span span, double seconds, uint32_t seed);
