/*
 * Shapes and measures lines on the ground plane, and transforms square grids of floats. Open lines
 * have their corners cut, while closed curves are splined, tested for points inside and split into
 * triangles. The two grid functions work in place, handling rows and columns one axis at a time
 * with a step between neighbours, so one lambda serves both directions.
 */
#include "Curves.h"

#include <algorithm>
#include <cmath>

std::vector<Vector2> roundCorners(std::vector<Vector2> line) {
  // Each pass replaces a segment by the points at a quarter and three quarters of it and keeps
  // both ends. Three points become 6, then 12.
  for (int pass = 0; pass < 2 && line.size() > 2; pass++) {
    std::vector<Vector2> rounder{line.front()};
    for (size_t i = 0; i + 1 < line.size(); i++) {
      rounder.push_back(lerp(line[i], line[i + 1], .25f));
      rounder.push_back(lerp(line[i], line[i + 1], .75f));
    }
    rounder.push_back(line.back());
    line = rounder;
  }
  return line;
}

std::vector<Vector2> curveThrough(const std::vector<Vector2>& points) {
  constexpr int kSteps = 8;  // between two points
  std::vector<Vector2> curve;
  const size_t count = points.size();
  for (size_t i = 0; i < count; i++) {
    const Vector2 a = points[(i + count - 1) % count], b = points[i], c = points[(i + 1) % count],
                  d = points[(i + 2) % count];
    // A Catmull-Rom spline: step 0 gives b itself, and t = 1 would give c, which the next segment
    // adds as its own start.
    for (int step = 0; step < kSteps; step++) {
      const float t = float(step) / kSteps;
      curve.push_back(.5f * (2.f * b + (c - a) * t + (2.f * a - 5.f * b + 4.f * c - d) * t * t +
                             (3.f * b - a - 3.f * c + d) * t * t * t));
    }
  }
  return curve;
}

float distanceToLine(const std::vector<Vector2>& line, bool isClosed, Vector2 position) {
  // Remains the result if the line has no segment, as with an empty line or an open one of a
  // single point.
  float nearest = 1e9f;
  for (size_t i = 0; i + (isClosed ? 0 : 1) < line.size(); i++) {
    const Vector2 from = line[i], along = line[(i + 1) % line.size()] - from;
    // The lower limit avoids a division by zero where two points coincide; the share is then 0.
    const float share = clamp01(glm::dot(position - from, along) / std::max(glm::dot(along, along), 1e-9f));
    nearest = std::min(nearest, distance(position, from + along * share));
  }
  return nearest;
}

bool isInside(const std::vector<Vector2>& curve, Vector2 position) {
  bool inside = false;
  for (size_t i = 0, last = curve.size() - 1; i < curve.size(); last = i++) {
    const Vector2 a = curve[i], b = curve[last];
    // Counts the edges to the right of the position; an odd number means inside. Comparing with >
    // at both ends counts a shared corner once and skips level edges, which would divide by zero.
    if ((a.y > position.y) != (b.y > position.y) && position.x < (b.x - a.x) * (position.y - a.y) / (b.y - a.y) + a.x)
      inside = !inside;
  }
  return inside;
}

std::vector<uint32_t> triangulateCurve(const std::vector<Vector2>& curve) {
  const auto turn = [&](uint32_t a, uint32_t b, uint32_t c) {  // positive: a left turn, seen from above
    const Vector2 u = curve[b] - curve[a], v = curve[c] - curve[b];
    return u.x * v.y - u.y * v.x;
  };
  std::vector<uint32_t> left;
  float area = 0;
  for (uint32_t i = 0; i < curve.size(); i++) {
    left.push_back(i);
    const Vector2 a = curve[i], b = curve[(i + 1) % curve.size()];
    area += a.x * b.y - a.y * b.x;
  }
  // A positive area means counterclockwise. After this, a convex corner is a right turn, which is
  // what isEar expects.
  if (area > 0) std::reverse(left.begin(), left.end());

  // Ear clipping: cuts off corners whose triangle contains no other point.
  std::vector<uint32_t> triangles;
  while (left.size() > 2) {
    const size_t count = left.size();
    size_t ear = 0;
    const auto isEar = [&](size_t at) {
      const uint32_t a = left[(at + count - 1) % count], b = left[at], c = left[(at + 1) % count];
      if (turn(a, b, c) >= 0) return false;
      return std::none_of(left.begin(), left.end(), [&](uint32_t p) {
        // Points on the edge of the triangle block the ear too.
        return p != a && p != b && p != c && turn(a, b, p) <= 0 && turn(b, c, p) <= 0 && turn(c, a, p) <= 0;
      });
    };
    while (ear < count && !isEar(ear)) ear++;
    if (ear == count) return {};  // the curve crosses itself
    for (size_t at : {ear + count - 1, ear, ear + 1}) triangles.push_back(left[at % count]);
    left.erase(left.begin() + long(ear));
  }
  return triangles;
}

void transformToDistances(std::vector<float>& grid, int side) {
  // One axis after the other, by the lower envelope of the parabolas at each texel of a row.
  std::vector<float> heights(size_t(side), 0), from(size_t(side) + 1);
  std::vector<int> roots(size_t(side), 0);
  const auto measureLine = [&](float* line, int step) {
    for (int i = 0; i < side; i++) heights[size_t(i)] = line[i * step];
    const auto intersection = [&](int a, int b) {  // where the parabolas of two texels intersect
      // Example: heights 0, 1e10, 0. Texels 0 and 1 intersect near 5e9, texels 1 and 2 near -5e9,
      // so texel 1 is dropped; texels 0 and 2 intersect at 1.
      return ((heights[size_t(b)] + float(b * b)) - (heights[size_t(a)] + float(a * a))) / float(2 * b - 2 * a);
    };
    size_t last = 0;
    roots[0] = 0, from[0] = -1e20f, from[1] = 1e20f;
    for (int i = 1; i < side; i++) {
      // A parabola that would start at or before the previous one hides it, so the previous one is
      // removed and the intersection is computed again.
      float start = intersection(roots[last], i);
      while (last > 0 && start <= from[last]) start = intersection(roots[--last], i);
      roots[++last] = i, from[last] = start, from[last + 1] = 1e20f;
    }
    size_t at = 0;
    for (int i = 0; i < side; i++) {
      while (from[at + 1] < float(i)) at++;
      const int away = i - roots[at];
      line[i * step] = float(away * away) + heights[size_t(roots[at])];
    }
  };
  // The second pass adds its squared offsets to the squared distances of the first, which gives
  // the squared distance in the plane.
  for (int column = 0; column < side; column++) measureLine(&grid[size_t(column)], side);
  for (int row = 0; row < side; row++) measureLine(&grid[size_t(row * side)], 1);
}

void blur(std::vector<float>& grid, int side, int radius) {
  std::vector<float> horizontal(grid.size());
  const auto blurLine = [&](const float* from, float* to, int step) {
    float sum = 0;
    // Starts before the line to fill the window. With radius 2 and side 5, the sum at i = 0 holds
    // texels 0 to 2 and is divided by 3, so borders do not darken.
    for (int i = -radius; i < side; i++) {
      if (i + radius < side) sum += from[(i + radius) * step];
      if (i - radius - 1 >= 0) sum -= from[(i - radius - 1) * step];
      if (i >= 0) to[i * step] = sum / float(std::min(i + radius, side - 1) - std::max(i - radius, 0) + 1);
    }
  };
  for (int row = 0; row < side; row++) blurLine(&grid[size_t(row * side)], &horizontal[size_t(row * side)], 1);
  for (int column = 0; column < side; column++) blurLine(&horizontal[size_t(column)], &grid[size_t(column)], side);
}
