#pragma once
#include <cstdint>
#include <initializer_list>
#include <vector>

#include "synthesis/Signal.h"

// A soft line through points in time: the pitch of a call, the swell of a wave. Never overshoots its points.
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

// A line that wanders between 0 and 1 and turns about every `seconds`: gusts, flames, the mood of a crowd of bees.
Signal wander(Span span, double seconds, uint32_t seed);
