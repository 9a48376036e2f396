#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/Maths.h"

// Triangles that do not move, sorted into square cells of the ground plane, so that the few near a place are found at
// once.
//
// No ray slips through between two triangles. The corners of each are kept in an order that depends on their places
// alone; both neighbours of an edge therefore reckon with the same numbers and can never both refuse a point on it.
class TriangleCells {
 public:
  TriangleCells() = default;
  // Three corners a triangle. Small cells are quick to ask and large to keep; triangles should cover a few cells each.
  TriangleCells(const std::vector<Vector3>& corners, const std::vector<uint32_t>& indices, float cellSide = 1);

  struct Hit {
    float distance = 0;     // from the ray's origin, in lengths of its direction
    uint32_t triangle = 0;  // its number in the list that was given
  };
  // The highest place at (x, z) that is not above `from`. Triangles that stand upright have no height and are passed
  // over.
  bool FindBelow(float x, float from, float z, float& height, uint32_t& triangle) const;
  // The nearest place that a ray meets, from either side.
  bool FindAlong(const Ray& ray, Hit& hit) const;

  // Upwards, whatever the order of the corners was; of length 1.
  const Vector3& GetNormal(uint32_t triangle) const { return m_triangles[triangle].normal; }
  Vector3 GetLow() const { return m_low; }
  Vector3 GetHigh() const { return m_high; }
  bool IsEmpty() const { return m_triangles.empty(); }

 private:
  struct Triangle {
    Vector3 corners[3];  // from left to right
    Vector3 normal;
  };
  // A triangle in the list of a cell, and the box round it within the cell, in 256ths: most are passed over without a
  // look at their corners.
  struct Entry {
    uint32_t triangle;
    uint8_t left, right, low, high;
  };
  int Column(float x) const { return int((x - m_low.x) * m_cellsAUnit); }
  int Row(float z) const { return int((z - m_low.z) * m_cellsAUnit); }
  // Never falls while the place grows, so that rounding cannot put a place outside of a box that holds it.
  static uint8_t PartOfCell(float cells, int cell) {
    return uint8_t(std::clamp((cells - float(cell)) * 256, 0.f, 255.f));
  }

  Vector3 m_low{0}, m_high{0};
  float m_cellsAUnit = 1;
  int m_columns = 0, m_rows = 0;
  std::vector<Triangle> m_triangles;
  std::vector<uint32_t> m_first;  // by cell, and one more: where its triangles begin in the list
  std::vector<Entry> m_list;
};
