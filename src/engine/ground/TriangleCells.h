#pragma once
#include <algorithm>
#include <cstdint>
#include <vector>

#include "engine/base/Maths.h"

// Static triangles binned into a square grid on the ground plane, for fast lookup by position.
//
// No ray slips between two triangles: vertices are ordered by position alone, so both triangles of an edge compute the
// same numbers and cannot both reject a point on it.
class TriangleCells {
 public:
  TriangleCells() = default;
  // Takes three vertices per triangle. Smaller cells are faster but use more memory; a triangle should cover a few
  // cells.
  TriangleCells(const std::vector<Vector3>& corners, const std::vector<uint32_t>& indices, float cellSide = 1);

  struct Hit {
    float distance = 0;     // from the ray's origin, in lengths of its direction
    uint32_t triangle = 0;  // its index in the list given to the constructor
  };
  // Finds the highest point at (x, z) that is not above `from`. Vertical triangles are skipped.
  bool FindBelow(float x, float from, float z, float& height, uint32_t& triangle) const;
  // Finds the nearest intersection of a ray with either side of a triangle.
  bool CastRay(const Ray& ray, Hit& hit) const;

  // The unit normal, which points up whatever the winding was.
  const Vector3& GetNormal(uint32_t triangle) const { return m_triangles[triangle].normal; }
  Vector3 GetLow() const { return m_low; }
  Vector3 GetHigh() const { return m_high; }
  bool IsEmpty() const { return m_triangles.empty(); }

 private:
  struct Triangle {
    Vector3 corners[3];  // from left to right
    Vector3 normal;
  };
  // A cell's entry for a triangle, with its bounding box in 256ths of the cell, which rejects most triangles without
  // reading their vertices.
  struct Entry {
    uint32_t triangle;
    uint8_t left, right, low, high;
  };
  int Column(float x) const { return int((x - m_low.x) * m_cellsPerUnit); }
  int Row(float z) const { return int((z - m_low.z) * m_cellsPerUnit); }
  // Monotonic in the position, so that rounding cannot put a point outside a box that contains it.
  static uint8_t PartOfCell(float cells, int cell) {
    return uint8_t(std::clamp((cells - float(cell)) * 256, 0.f, 255.f));
  }

  Vector3 m_low{0}, m_high{0};
  float m_cellsPerUnit = 1;
  int m_columns = 0, m_rows = 0;
  std::vector<Triangle> m_triangles;
  std::vector<uint32_t> m_first;  // the index of each cell's first entry in m_list, plus an end index
  std::vector<Entry> m_list;
};
