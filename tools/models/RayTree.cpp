/*
 * Finds the nearest hit of a ray among triangles. The constructor sorts them into a tree whose
 * nodes have up to four children each, and Cast walks it with a stack of its own, testing the four
 * places of a node in one step. One number names a child: below kTriangles it is an index into
 * m_boxes, from there on one into m_triangles.
 */
#include "RayTree.h"

#include <algorithm>

namespace {

struct Bounds {
  Vector3 low{1e9f}, high{-1e9f};
  void Add(Vector3 place) { low = min(low, place), high = max(high, place); }
};

template <class Triangle>
Bounds boundsOf(const std::vector<Triangle>& all, size_t first, size_t last) {
  Bounds bounds;
  for (size_t i = first; i < last; i++)
    for (Vector3 place : {all[i].corner, all[i].corner + all[i].a, all[i].corner + all[i].b}) bounds.Add(place);
  return bounds;
}

}  // namespace

RayTree::RayTree(const std::vector<Vector3>& corners) {
  std::vector<Triangle> all;
  for (size_t i = 0; i + 2 < corners.size(); i += 3)
    all.push_back({corners[i], corners[i + 1] - corners[i], corners[i + 2] - corners[i]});
  if (!all.empty()) Build(all, 0, all.size());
}

size_t RayTree::Divide(std::vector<Triangle>& all, size_t first, size_t last) {
  const size_t middle = (first + last) / 2;
  if (last - first < 2) return middle;
  const Bounds bounds = boundsOf(all, first, last);
  const Vector3 size = bounds.high - bounds.low;
  const int axis = size.x > size.y && size.x > size.z ? 0 : size.y > size.z ? 1 : 2;
  // Three times the middle of the triangle's corners along the axis; the factor does not change
  // the order.
  const auto place = [axis](const Triangle& t) { return 3 * t.corner[axis] + t.a[axis] + t.b[axis]; };
  const auto at = [&](size_t i) { return all.begin() + ptrdiff_t(i); };
  std::nth_element(at(first), at(middle), at(last), [&](auto& a, auto& b) { return place(a) < place(b); });
  return middle;
}

int RayTree::Build(std::vector<Triangle>& all, size_t first, size_t last) {
  const size_t me = m_boxes.size();
  m_boxes.emplace_back();
  // The middle has to be found first, as the other two cuts divide its halves. With 5 triangles
  // the ends are 0, 1, 2, 3 and 5, so the parts hold 1, 1, 1 and 2.
  const size_t middle = Divide(all, first, last), low = Divide(all, first, middle), high = Divide(all, middle, last);
  const size_t ends[] = {first, low, middle, high, last};
  for (int i = 0; i < 4; i++) {
    const size_t from = ends[i], to = ends[i + 1];
    const Bounds bounds = boundsOf(all, from, to);
    // The node is indexed anew each time, because the recursion below appends to m_boxes and may
    // move it.
    m_boxes[me].low.Set(i, bounds.low);
    m_boxes[me].high.Set(i, bounds.high);
    int next = kNothing;
    if (to - from > 4) {
      next = Build(all, from, to);
    } else if (to > from) {
      next = kTriangles + int(m_triangles.size());
      // Places that are not filled stay zero; a triangle without edges gives NaN in Cast, which
      // fails the comparisons there.
      Triangles& triangles = m_triangles.emplace_back(Triangles{});
      for (size_t k = from; k < to; k++) {
        triangles.corner.Set(int(k - from), all[k].corner);
        triangles.a.Set(int(k - from), all[k].a);
        triangles.b.Set(int(k - from), all[k].b);
      }
    }
    m_boxes[me].next[i] = next;
  }
  return int(me);
}

float RayTree::Cast(Vector3 from, Vector3 direction, float most) const {
  if (m_boxes.empty()) return most;
  const auto lower = [](Four a, Four b) { return a < b ? a : b; };
  const auto higher = [](Four a, Four b) { return a > b ? a : b; };
  const Vector3 inverse = 1.f / (direction + Vector3(1e-9f));
  // Each step takes one entry and adds at most four, so 21 levels of boxes need 1 + 21 * 3 = 64
  // entries.
  int waiting[64], count = 0;
  waiting[count++] = 0;
  while (count) {
    const int next = waiting[--count];
    if (next < kTriangles) {
      const Boxes& boxes = m_boxes[size_t(next)];
      const Four lowX = (boxes.low.x - from.x) * inverse.x, highX = (boxes.high.x - from.x) * inverse.x;
      const Four lowY = (boxes.low.y - from.y) * inverse.y, highY = (boxes.high.y - from.y) * inverse.y;
      const Four lowZ = (boxes.low.z - from.z) * inverse.z, highZ = (boxes.high.z - from.z) * inverse.z;
      const Four enters = higher(higher(lower(lowX, highX), lower(lowY, highY)), higher(lower(lowZ, highZ), Four{}));
      const Four leaves =
          lower(lower(higher(lowX, highX), higher(lowY, highY)), lower(higher(lowZ, highZ), Four{} + most));
      const auto isMet = enters <= leaves;
      // An empty place has low above high, which the sorting above turns into a huge box, so only
      // kNothing keeps it out.
      for (int i = 0; i < 4; i++)
        if (isMet[i] && boxes.next[i] != kNothing) waiting[count++] = boxes.next[i];
      continue;
    }
    const auto& [corner, a, b] = m_triangles[size_t(next - kTriangles)];
    const Four hx = direction.y * b.z - direction.z * b.y, hy = direction.z * b.x - direction.x * b.z,
               hz = direction.x * b.y - direction.y * b.x;
    const Four sx = from.x - corner.x, sy = from.y - corner.y, sz = from.z - corner.z;
    const Four qx = sy * a.z - sz * a.y, qy = sz * a.x - sx * a.z, qz = sx * a.y - sy * a.x;
    const Four inverted = 1.f / (a.x * hx + a.y * hy + a.z * hz);  // infinite for a ray along the triangle: never met
    const Four u = (sx * hx + sy * hy + sz * hz) * inverted;
    const Four v = (direction.x * qx + direction.y * qy + direction.z * qz) * inverted;
    const Four way = (b.x * qx + b.y * qy + b.z * qz) * inverted;
    // The sign of the divisor is not tested, so both sides of a triangle are met. The lower limit
    // on `way` skips a triangle that the ray starts on.
    const auto isMet = (u >= 0.f) & (v >= 0.f) & (u + v <= 1.f) & (way >= 1e-4f);
    for (int i = 0; i < 4; i++)
      if (isMet[i]) most = std::min(most, way[i]);
  }
  return most;
}
