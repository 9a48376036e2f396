#pragma once
#include <vector>

#include "engine/base/Maths.h"

// A bounding volume hierarchy for ray casts, which take nearly all of the baking time. SIMD tests a ray against four
// boxes or four triangles at once.
class TriangleTree {
 public:
  explicit TriangleTree(const std::vector<Vector3>& corners);  // three per triangle

  // Returns the distance to the first hit, or `most` if there is none nearer.
  float Cast(Vector3 from, Vector3 direction, float most) const;

 private:
  using Float4 = float __attribute__((vector_size(16)));
  struct Vector3x4 {
    Float4 x, y, z;
    void Set(int i, Vector3 v) { x[i] = v.x, y[i] = v.y, z[i] = v.z; }
  };
  struct Node {
    Vector3x4 low, high;
    int next[4];  // child nodes; leaves are kLeafFlag plus an index of m_triangles
  };
  struct Triangles {
    Vector3x4 corner, a, b;  // a and b are the edges from the corner
  };
  struct Triangle {
    Vector3 corner, a, b;
  };
  static constexpr int kNoChild = -1, kLeafFlag = 1 << 30;

  // Partitions a range at the median of its longest axis, and returns the middle.
  static size_t Partition(std::vector<Triangle>& all, size_t first, size_t last);
  int Build(std::vector<Triangle>& all, size_t first, size_t last);

  std::vector<Node> m_nodes;
  std::vector<Triangles> m_triangles;
};
