#pragma once
#include <vector>

#include "engine/base/Maths.h"

// Triangles in a tree of boxes: how far does a ray get?
class RayTree {
 public:
  explicit RayTree(const std::vector<Vector3>& corners);  // three a triangle

  // The way to the first triangle, or `most` when nothing is nearer.
  float Cast(Vector3 from, Vector3 direction, float most) const;

 private:
  struct Triangle {
    Vector3 corner, a, b;  // its two edges from there
  };
  struct Node {
    Vector3 low{1e9f}, high{-1e9f};
    int first = 0, count = 0;  // triangles of a leaf; in a branch, `first` is its right child, the left one follows it
  };
  int Build(int first, int last);

  std::vector<Triangle> m_triangles;
  std::vector<Node> m_nodes;
};
