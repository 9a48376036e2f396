#include "engine/ground/TriangleCells.h"

#include <algorithm>
#include <cmath>
#include <tuple>

namespace {

// A vertex in ray space, where the ray runs along `depth` through (0, 0).
struct RayPoint {
  double across, up, depth;
};

// Twice the signed area of the triangle between the origin and an edge. Its sign tells on which side of the edge the
// origin lies.
double side(double ax, double ay, double bx, double by) { return ax * by - ay * bx; }

// Points on an edge count as inside. Either winding order works.
bool encloses(double ab, double bc, double ca) {
  return !((std::min({ab, bc, ca}) < 0) & (std::max({ab, bc, ca}) > 0));
}

// Transforms points into ray space: the axis along which the ray is longest becomes the depth, and the other two are
// sheared so that the ray runs straight along the depth.
class RaySpace {
 public:
  explicit RaySpace(const Ray& ray) : m_origin(ray.origin) {
    const Vector3 length = glm::abs(ray.direction);
    m_depth = length.x > length.y ? 0 : 1;
    if (length.z >= length[m_depth]) m_depth = 2;
    m_across = (m_depth + 1) % 3;
    m_up = (m_depth + 2) % 3;
    const double ahead = ray.direction[m_depth];
    m_shearAcross = ray.direction[m_across] / ahead;
    m_shearUp = ray.direction[m_up] / ahead;
    m_scale = 1 / ahead;
  }
  RayPoint Transform(const Vector3& corner) const {
    const double depth = double(corner[m_depth]) - m_origin[m_depth];
    return {double(corner[m_across]) - m_origin[m_across] - m_shearAcross * depth,
            double(corner[m_up]) - m_origin[m_up] - m_shearUp * depth, depth * m_scale};
  }

 private:
  Vector3 m_origin;
  int m_depth, m_across, m_up;
  double m_shearAcross, m_shearUp, m_scale;
};

// The part of a ray inside a box, as distances from its origin. Returns false if the ray misses the box in a plane that
// it runs parallel to; if it misses the box otherwise, `enters` is greater than `leaves`.
bool clipToBox(const Ray& ray, const Vector3& low, const Vector3& high, float& enters, float& leaves) {
  enters = 0;
  leaves = 1e9f;
  for (int axis = 0; axis < 3; axis++) {
    const float origin = ray.origin[axis], ahead = ray.direction[axis];
    if (ahead == 0) {
      if (origin < low[axis] || origin > high[axis]) return false;
      continue;
    }
    const auto [near, far] = std::minmax({(low[axis] - origin) / ahead, (high[axis] - origin) / ahead});
    enters = std::max(enters, near);
    leaves = std::min(leaves, far);
  }
  return true;
}

}  // namespace

TriangleCells::TriangleCells(const std::vector<Vector3>& corners, const std::vector<uint32_t>& indices, float cellSide)
    : m_cellsPerUnit(1 / cellSide) {
  if (indices.size() < 3) return;
  m_low = m_high = corners[indices[0]];
  for (size_t i = 0; i + 2 < indices.size(); i += 3) {
    Triangle t{{corners[indices[i]], corners[indices[i + 1]], corners[indices[i + 2]]}, {}};
    for (const Vector3& corner : t.corners) {
      m_low = glm::min(m_low, corner);
      m_high = glm::max(m_high, corner);
    }
    std::sort(t.corners, t.corners + 3,
              [](auto& a, auto& b) { return std::tie(a.x, a.z, a.y) < std::tie(b.x, b.z, b.y); });
    const Vector3 normal = normalised(glm::cross(t.corners[1] - t.corners[0], t.corners[2] - t.corners[0]));
    t.normal = normal.y < 0 ? -normal : normal;
    m_triangles.push_back(t);
  }
  m_columns = Column(m_high.x) + 1;
  m_rows = Row(m_high.z) + 1;

  const auto forCells = [&](const Triangle& t, auto visit) {
    const auto [low, high] = std::minmax({t.corners[0].z, t.corners[1].z, t.corners[2].z});
    const float left = t.corners[0].x, right = t.corners[2].x;
    const auto x = [&](float position, int column) {
      return PartOfCell((position - m_low.x) * m_cellsPerUnit, column);
    };
    const auto z = [&](float position, int row) { return PartOfCell((position - m_low.z) * m_cellsPerUnit, row); };
    for (int row = Row(low); row <= Row(high); row++)
      for (int column = Column(left); column <= Column(right); column++)
        visit(size_t(row * m_columns + column), Entry{0, x(left, column), x(right, column), z(low, row), z(high, row)});
  };
  m_first.assign(size_t(m_columns * m_rows) + 1, 0);
  for (const Triangle& t : m_triangles) forCells(t, [&](size_t cell, Entry) { m_first[cell + 1]++; });
  for (size_t cell = 1; cell < m_first.size(); cell++) m_first[cell] += m_first[cell - 1];
  m_list.resize(m_first.back());
  std::vector<uint32_t> next(m_first.begin(), m_first.end() - 1);
  for (uint32_t i = 0; i < m_triangles.size(); i++)
    forCells(m_triangles[i], [&](size_t cell, Entry entry) {
      entry.triangle = i;
      m_list[next[cell]++] = entry;
    });
}

bool TriangleCells::FindBelow(float x, float from, float z, float& height, uint32_t& triangle) const {
  if (!(x >= m_low.x && x <= m_high.x && z >= m_low.z && z <= m_high.z) || IsEmpty()) return false;
  const int column = Column(x), row = Row(z);
  const uint8_t right = PartOfCell((x - m_low.x) * m_cellsPerUnit, column),
                up = PartOfCell((z - m_low.z) * m_cellsPerUnit, row);
  const size_t cell = size_t(row * m_columns + column);
  bool found = false;
  for (uint32_t i = m_first[cell]; i < m_first[cell + 1]; i++) {
    const Entry& entry = m_list[i];
    // The bitwise operators avoid three branches, which the CPU would predict badly.
    if ((right < entry.left) | (right > entry.right) | (up < entry.low) | (up > entry.high)) continue;
    const Vector3 *a = m_triangles[entry.triangle].corners, *b = a + 1, *c = a + 2;
    const auto edge = [&](const Vector3& p, const Vector3& q) {
      return side(double(q.x) - p.x, double(q.z) - p.z, double(x) - p.x, double(z) - p.z);
    };
    const double ab = edge(*a, *b), bc = edge(*b, *c), ca = -edge(*a, *c);
    if (!encloses(ab, bc, ca)) continue;
    const double area = ab + bc + ca;
    if (area == 0) continue;
    const float here = float((bc * a->y + ca * b->y + ab * c->y) / area);
    if (here > from || (found && here <= height)) continue;
    found = true;
    height = here;
    triangle = entry.triangle;
  }
  return found;
}

bool TriangleCells::CastRay(const Ray& ray, Hit& hit) const {
  if (IsEmpty() || ray.direction == Vector3(0)) return false;
  float enters = 0, leaves = 0;
  if (!clipToBox(ray, m_low, m_high, enters, leaves)) return false;
  const float spare = 1e-4f * (1 + std::abs(enters));  // tolerates rounding at both ends
  if (enters > leaves + spare) return false;
  const Vector3 from = ray.At(enters - spare), to = ray.At(std::max(leaves, enters) + spare);

  const RaySpace raySpace(ray);
  bool found = false;
  const auto test = [&](uint32_t triangle) {
    const auto& corners = m_triangles[triangle].corners;
    const RayPoint a = raySpace.Transform(corners[0]), b = raySpace.Transform(corners[1]),
                   c = raySpace.Transform(corners[2]);
    const double ab = side(a.across, a.up, b.across, b.up), bc = side(b.across, b.up, c.across, c.up),
                 ca = -side(a.across, a.up, c.across, c.up);
    const double area = ab + bc + ca;
    if (!encloses(ab, bc, ca) || area == 0) return;
    const double distance = (bc * a.depth + ca * b.depth + ab * c.depth) / area;
    if (distance < 0 || (found && distance >= hit.distance)) return;
    found = true;
    hit = {float(distance), triangle};
  };

  // In each row, test the columns that the ray crosses and one more on either side.
  const int firstRow = std::clamp(Row(std::min(from.z, to.z) - spare), 0, m_rows - 1);
  const int lastRow = std::clamp(Row(std::max(from.z, to.z) + spare), 0, m_rows - 1);
  const float slope = from.z == to.z ? 0 : (to.x - from.x) / (to.z - from.z);
  for (int row = firstRow; row <= lastRow; row++) {
    float left = from.x, right = to.x;
    if (firstRow != lastRow) {
      const auto at = [&](int line) {
        const float z = m_low.z + float(line) / m_cellsPerUnit;
        return from.x + slope * (std::clamp(z, std::min(from.z, to.z), std::max(from.z, to.z)) - from.z);
      };
      left = at(row);
      right = at(row + 1);
    }
    const int first = std::clamp(Column(std::min(left, right)) - 1, 0, m_columns - 1);
    const int last = std::clamp(Column(std::max(left, right)) + 1, 0, m_columns - 1);
    const size_t cells = size_t(row * m_columns);
    for (uint32_t i = m_first[cells + size_t(first)]; i < m_first[cells + size_t(last) + 1]; i++)
      test(m_list[i].triangle);
  }
  return found;
}
