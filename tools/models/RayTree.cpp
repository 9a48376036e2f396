#include "RayTree.h"

#include <algorithm>
#include <cmath>

constexpr int kLeaf = 4;

RayTree::RayTree(const std::vector<Vector3>& corners) {
  for (size_t i = 0; i + 2 < corners.size(); i += 3)
    m_triangles.push_back({corners[i], corners[i + 1] - corners[i], corners[i + 2] - corners[i]});
  if (!m_triangles.empty()) Build(0, int(m_triangles.size()));
}

int RayTree::Build(int first, int last) {
  Node node;
  node.first = first, node.count = last - first;
  for (int i = first; i < last; i++) {
    const Triangle& t = m_triangles[size_t(i)];
    for (Vector3 corner : {t.corner, t.corner + t.a, t.corner + t.b}) {
      node.low = min(node.low, corner);
      node.high = max(node.high, corner);
    }
  }
  const int me = int(m_nodes.size());
  m_nodes.push_back(node);
  if (last - first <= kLeaf) return me;

  const Vector3 extent = node.high - node.low;
  const int axis = extent.x > extent.y && extent.x > extent.z ? 0
                   : extent.y > extent.z                      ? 1
                                                              : 2,
            middle = (first + last) / 2;
  const auto place = [axis](const Triangle& t) { return 3 * t.corner[axis] + t.a[axis] + t.b[axis]; };
  std::nth_element(m_triangles.begin() + first, m_triangles.begin() + middle, m_triangles.begin() + last,
                   [&](const Triangle& a, const Triangle& b) { return place(a) < place(b); });
  Build(first, middle);
  const int right = Build(middle, last);
  m_nodes[size_t(me)].first = right;
  m_nodes[size_t(me)].count = 0;
  return me;
}

float RayTree::Cast(Vector3 from, Vector3 direction, float most) const {
  if (m_nodes.empty()) return most;
  const Vector3 inverse = 1.f / (direction + Vector3(1e-9f));
  // Where the ray enters a box, or more than `most` when it doesn't.
  const auto entry = [&](const Node& node) {
    const Vector3 a = (node.low - from) * inverse, b = (node.high - from) * inverse, in = min(a, b), out = max(a, b);
    const float enters = std::max(std::max(in.x, in.y), std::max(in.z, 0.f));
    const float leaves = std::min(std::min(out.x, out.y), out.z);
    return enters > leaves ? 1e9f : enters;
  };
  struct Waiting {
    int node;
    float entry;
  } waiting[64];
  int count = 0;
  waiting[count++] = {0, entry(m_nodes[0])};
  while (count) {
    const Waiting next = waiting[--count];
    if (next.entry > most) continue;
    const Node& node = m_nodes[size_t(next.node)];
    if (!node.count) {  // the nearer child first, so that the farther one can often be left out
      const int left = next.node + 1, right = node.first;
      const float toLeft = entry(m_nodes[size_t(left)]), toRight = entry(m_nodes[size_t(right)]);
      const bool isLeftFirst = toLeft <= toRight;
      waiting[count++] = isLeftFirst ? Waiting{right, toRight} : Waiting{left, toLeft};
      waiting[count++] = isLeftFirst ? Waiting{left, toLeft} : Waiting{right, toRight};
      continue;
    }
    for (int i = node.first; i < node.first + node.count; i++) {
      const Triangle& t = m_triangles[size_t(i)];
      const Vector3 h = cross(direction, t.b), s = from - t.corner, q = cross(s, t.a);
      const float determinant = dot(t.a, h);
      if (std::abs(determinant) < 1e-9f) continue;
      const float inverted = 1 / determinant, u = dot(s, h) * inverted, v = dot(direction, q) * inverted;
      const float way = dot(t.b, q) * inverted;
      if (u >= 0 && v >= 0 && u + v <= 1 && way >= 1e-4f) most = std::min(most, way);
    }
  }
  return most;
}
