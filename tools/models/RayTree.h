#pragma once
#include <vector>

#include "engine/base/Maths.h"

// Triangles in a tree of boxes: how far does a ray get? Baking shade is almost nothing else, so a ray meets four boxes,
// or four triangles, at a time.
class RayTree {
 public:
  explicit RayTree(const std::vector<Vector3>& corners);  // three a triangle

  // The way to the first triangle, or `most` when nothing is nearer.
  float Cast(Vector3 from, Vector3 direction, float most) const;

 private:
  using Four = float __attribute__((vector_size(16)));
  struct FourVectors {
    Four x, y, z;
    void Set(int i, Vector3 v) { x[i] = v.x, y[i] = v.y, z[i] = v.z; }
  };
  struct Boxes {
    FourVectors low, high;
    int next[4];  // more boxes, or from kTriangles on triangles; kNothing: an empty place
  };
  struct Triangles {
    FourVectors corner, a, b;  // the two edges from there
  };
  struct Triangle {
    Vector3 corner, a, b;
  };
  static constexpr int kNothing = -1, kTriangles = 1 << 30;

  // Sorts a range into halves along its longest side and returns the middle.
  static size_t Divide(std::vector<Triangle>& all, size_t first, size_t last);
  int Build(std::vector<Triangle>& all, size_t first, size_t last);

  std::vector<Boxes> m_boxes;
  std::vector<Triangles> m_triangles;
};
