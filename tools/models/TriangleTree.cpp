/*
 * Finds the nearest hit of a ray among triangles with a tree whose nodes have four children.
 * Building halves the triangles by position, halves both halves again, and recurses until a group
 * has at most four, which then share one leaf. Casting tests four boxes or four triangles at a
 * time and shortens the ray with each closer hit. Without triangles there are no nodes, and a cast
 * returns its limit.
 */
#include "TriangleTree.h"

#include <algorithm>

namespace {

struct Bounds {
  // Inverted at first, so that the first position added sets both ends.
  Vector3 low{1e9f}, high{-1e9f};
  void Add(Vector3 position) { low = min(low, position), high = max(high, position); }
};

template <class Triangle>
Bounds boundsOf(const std::vector<Triangle>& all, size_t first, size_t last) {
  Bounds bounds;
  for (size_t i = first; i < last; i++)
    for (Vector3 position : {all[i].corner, all[i].corner + all[i].a, all[i].corner + all[i].b}) bounds.Add(position);
  return bounds;
}

}  // namespace

TriangleTree::TriangleTree(const std::vector<Vector3>& corners) {
  std::vector<Triangle> all;
  for (size_t i = 0; i + 2 < corners.size(); i += 3)
    all.push_back({corners[i], corners[i + 1] - corners[i], corners[i + 2] - corners[i]});
  if (!all.empty()) Build(all, 0, all.size());
}

size_t TriangleTree::Partition(std::vector<Triangle>& all, size_t first, size_t last) {
  const size_t middle = (first + last) / 2;
  if (last - first < 2) return middle;
  const Bounds bounds = boundsOf(all, first, last);
  const Vector3 size = bounds.high - bounds.low;
  int axis = size.y > size.z ? 1 : 2;  // the longest one
  if (size.x > size[axis]) axis = 0;
  // Three times the centre of the triangle, which sorts the same way without a division.
  const auto position = [axis](const Triangle& t) { return 3 * t.corner[axis] + t.a[axis] + t.b[axis]; };
  const auto at = [&](size_t i) { return all.begin() + ptrdiff_t(i); };
  // Only splits the range into a lower and an upper half; neither half is sorted, which is enough
  // here and cheaper.
  std::nth_element(at(first), at(middle), at(last), [&](auto& a, auto& b) { return position(a) < position(b); });
  return middle;
}

int TriangleTree::Build(std::vector<Triangle>& all, size_t first, size_t last) {
  const size_t index = m_nodes.size();
  m_nodes.emplace_back();
  // The middle must come first, as the other two calls rearrange only their own halves. Ten
  // triangles give the ends 0, 2, 5, 7 and 10, so groups of 2, 3, 2 and 3.
  const size_t middle = Partition(all, first, last), low = Partition(all, first, middle),
               high = Partition(all, middle, last);
  const size_t ends[] = {first, low, middle, high, last};
  for (int i = 0; i < 4; i++) {
    const size_t from = ends[i], to = ends[i + 1];
    const Bounds bounds = boundsOf(all, from, to);
    // The node is looked up by index each time, because the recursive calls below append to the
    // same list.
    m_nodes[index].low.Set(i, bounds.low);
    m_nodes[index].high.Set(i, bounds.high);
    int next = kNoChild;
    if (to - from > 4) {
      next = Build(all, from, to);
    } else if (to > from) {
      // Leaves and nodes share one number range: from kLeafFlag up it is an index into
      // m_triangles, below it one into m_nodes.
      next = kLeafFlag + int(m_triangles.size());
      Triangles& triangles = m_triangles.emplace_back(Triangles{});
      for (size_t k = from; k < to; k++) {
        triangles.corner.Set(int(k - from), all[k].corner);
        triangles.a.Set(int(k - from), all[k].a);
        triangles.b.Set(int(k - from), all[k].b);
      }
    }
    m_nodes[index].next[i] = next;
  }
  return int(index);
}

float TriangleTree::Cast(Vector3 from, Vector3 direction, float most) const {
  if (m_nodes.empty()) return most;
  const auto lower = [](Float4 a, Float4 b) { return a < b ? a : b; };
  const auto higher = [](Float4 a, Float4 b) { return a > b ? a : b; };
  // The tiny offset keeps a direction component of zero from giving an infinite inverse, and then
  // NaN where a box side lies level with the start.
  const Vector3 inverse = 1.f / (direction + Vector3(1e-9f));
  // Visiting a node removes one entry and adds up to four, so 64 entries are enough for 21 levels.
  int waiting[64], count = 0;
  waiting[count++] = 0;
  while (count) {
    const int next = waiting[--count];
    if (next < kLeafFlag) {
      const Node& boxes = m_nodes[size_t(next)];
      const Float4 lowX = (boxes.low.x - from.x) * inverse.x, highX = (boxes.high.x - from.x) * inverse.x;
      const Float4 lowY = (boxes.low.y - from.y) * inverse.y, highY = (boxes.high.y - from.y) * inverse.y;
      const Float4 lowZ = (boxes.low.z - from.z) * inverse.z, highZ = (boxes.high.z - from.z) * inverse.z;
      // The ray is inside a box from its last entry to its first exit. Limiting this to 0 and
      // `most` drops boxes behind the start and those beyond the nearest hit so far.
      const Float4 enters =
          higher(higher(lower(lowX, highX), lower(lowY, highY)), higher(lower(lowZ, highZ), Float4{}));
      const Float4 leaves =
          lower(lower(higher(lowX, highX), higher(lowY, highY)), lower(higher(lowZ, highZ), Float4{} + most));
      const auto isHit = enters <= leaves;
      // An empty child has inverted bounds, which the sorting of entry and exit above turns into a
      // huge box that is hit, so kNoChild must be checked too.
      for (int i = 0; i < 4; i++)
        if (isHit[i] && boxes.next[i] != kNoChild) waiting[count++] = boxes.next[i];
      continue;
    }
    const auto& [corner, a, b] = m_triangles[size_t(next - kLeafFlag)];
    // The Möller-Trumbore test on four triangles at once; u and v are the shares of the edges a
    // and b at the hit. Dividing by the signed determinant lets both sides of a triangle be hit.
    const Float4 hx = direction.y * b.z - direction.z * b.y, hy = direction.z * b.x - direction.x * b.z,
                 hz = direction.x * b.y - direction.y * b.x;
    const Float4 sx = from.x - corner.x, sy = from.y - corner.y, sz = from.z - corner.z;
    const Float4 qx = sy * a.z - sz * a.y, qy = sz * a.x - sx * a.z, qz = sx * a.y - sy * a.x;
    // Infinite for a parallel ray, which never hits.
    const Float4 inverseDeterminant = 1.f / (a.x * hx + a.y * hy + a.z * hz);
    const Float4 u = (sx * hx + sy * hy + sz * hz) * inverseDeterminant;
    const Float4 v = (direction.x * qx + direction.y * qy + direction.z * qz) * inverseDeterminant;
    const Float4 distance = (b.x * qx + b.y * qy + b.z * qz) * inverseDeterminant;
    // Places with a zero determinant yield infinities or NaN, and NaN fails these comparisons. The
    // least distance ignores a surface on which the ray starts.
    const auto isHit = (u >= 0.f) & (v >= 0.f) & (u + v <= 1.f) & (distance >= 1e-4f);
    for (int i = 0; i < 4; i++)
      if (isHit[i]) most = std::min(most, distance[i]);
  }
  return most;
}
