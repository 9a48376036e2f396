#include "MeshSimplifier.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>
#include <utility>

namespace {

constexpr float kMaxEdgeLength = .5f;    // units; a collapse moves baked occlusion by as much
constexpr float kBoundaryWidth = .12f;   // units; open edges resist like a perpendicular strip of this width
constexpr float kMinNormalCosine = .5f;  // limits how far a triangle may turn, because it keeps its normals
constexpr size_t kMinTriangles = 3;      // left around a collapsed edge, so that small parts do not vanish

// A quadric error: the sum of squared distances to a set of planes, weighted by area.
class QuadricError {
 public:
  void Add(Vector3 normal, Vector3 through, float area) {
    const glm::dvec4 plane(normal, -dot(normal, through));
    m_sum += glm::outerProduct(plane, plane) * double(area);
  }
  void Add(const QuadricError& other) { m_sum += other.m_sum; }
  double At(Vector3 position) const { return glm::dot(glm::dvec4(position, 1), m_sum * glm::dvec4(position, 1)); }

 private:
  glm::dmat4 m_sum{0};
};

// A triangle mesh with shared vertices whose edges can be collapsed.
class EditableMesh {
 public:
  EditableMesh(const std::vector<RawVertex>& vertices, const std::vector<bool>& isVisible,
               const std::vector<Vector3>& positions) {
    std::map<std::tuple<float, float, float, int, int>, size_t> known;
    for (size_t i = 0; i < vertices.size(); i++) {
      const auto [point, isNew] = known.try_emplace(
          {positions[i].x, positions[i].y, positions[i].z, vertices[i].bone, vertices[i].colour}, known.size());
      if (isNew) m_points.push_back({positions[i], {}, {}});
      if (i % 3 == 0) m_triangles.emplace_back();
      m_triangles.back().points[i % 3] = point->second;
    }
    for (size_t i = 0; i < m_triangles.size(); i++)
      if (isVisible[i] && !m_triangles[i].IsDegenerate()) AddFace(i);
    for (size_t i = 0; i < m_triangles.size(); i++)
      if (isVisible[i] && !m_triangles[i].IsDegenerate()) AddBoundaryEdges(i);
  }

  // Collapses all edges up to this error, cheap ones first.
  void CollapseEdges(double maxError) {
    for (double limit = maxError / 256; limit <= maxError; limit *= 2)
      for (size_t point = 0; point < m_points.size(); point++) CollapseIfCheap(point, limit);
  }

  Vector3 GetPosition(size_t vertex) const { return m_points[m_triangles[vertex / 3].points[vertex % 3]].position; }

 private:
  struct Point {
    Vector3 position;
    QuadricError error;  // from the original planes around this point and all that were merged into it
    std::vector<size_t> triangles;
  };
  struct Triangle {
    std::array<size_t, 3> points{};
    Vector3 normal{0};  // before any collapse
    bool Has(size_t point) const { return std::ranges::count(points, point); }
    bool IsDegenerate() const { return points[0] == points[1] || points[1] == points[2] || points[2] == points[0]; }
  };

  // The normal, with twice the triangle's area as its length.
  Vector3 CrossOf(const std::array<size_t, 3>& points) const {
    const Vector3 first = m_points[points[0]].position;
    return cross(m_points[points[1]].position - first, m_points[points[2]].position - first);
  }

  void AddFace(size_t index) {
    Triangle& triangle = m_triangles[index];
    const Vector3 face = CrossOf(triangle.points);
    triangle.normal = normalised(face);
    for (size_t point : triangle.points) {
      m_points[point].error.Add(triangle.normal, m_points[point].position, length(face) * .5f);
      m_points[point].triangles.push_back(index);
    }
  }

  // Adds error planes along open edges. The back face of a two-sided cloth does not count as a neighbour.
  void AddBoundaryEdges(size_t index) {
    const Triangle& triangle = m_triangles[index];
    for (size_t k = 0; k < 3; k++) {
      Point &from = m_points[triangle.points[k]], &to = m_points[triangle.points[(k + 1) % 3]];
      const auto isNeighbour = [&](size_t other) {
        return other != index && m_triangles[other].Has(triangle.points[(k + 1) % 3]) &&
               dot(m_triangles[other].normal, triangle.normal) > -.9f;
      };
      if (std::ranges::any_of(from.triangles, isNeighbour)) continue;
      const Vector3 out = normalised(cross(to.position - from.position, triangle.normal));
      for (Point* end : {&from, &to})
        end->error.Add(out, from.position, distance(from.position, to.position) * kBoundaryWidth);
    }
  }

  void CollapseIfCheap(size_t from, double limit) {
    size_t best = from;
    for (size_t triangle : m_points[from].triangles)
      for (size_t to : m_triangles[triangle].points) {
        const double cost = m_points[from].error.At(m_points[to].position);
        if (to != from && cost <= limit && CanCollapse(from, to)) best = to, limit = cost;
      }
    if (best != from) Collapse(from, best);
  }

  bool CanCollapse(size_t from, size_t to) const {
    if (distance(m_points[from].position, m_points[to].position) > kMaxEdgeLength) return false;
    size_t left =
        size_t(std::ranges::count_if(m_points[to].triangles, [&](size_t i) { return !m_triangles[i].Has(from); }));
    for (size_t index : m_points[from].triangles) {
      Triangle moved = m_triangles[index];
      if (moved.Has(to)) continue;
      std::ranges::replace(moved.points, from, to);
      if (dot(normalised(CrossOf(moved.points)), moved.normal) < kMinNormalCosine) return false;
      left++;
    }
    return left >= kMinTriangles;
  }

  void Collapse(size_t from, size_t to) {
    m_points[to].error.Add(m_points[from].error);
    for (size_t index : std::exchange(m_points[from].triangles, {})) {
      Triangle& triangle = m_triangles[index];
      if (triangle.Has(to))
        for (size_t point : triangle.points) std::erase(m_points[point].triangles, index);
      else
        m_points[to].triangles.push_back(index);
      std::ranges::replace(triangle.points, from, to);
    }
  }

  std::vector<Point> m_points;
  std::vector<Triangle> m_triangles;
};

}  // namespace

void simplifyMesh(const std::vector<RawVertex>& vertices, const std::vector<bool>& isVisible, float roughness,
                  std::vector<Vector3>& positions) {
  EditableMesh mesh(vertices, isVisible, positions);
  mesh.CollapseEdges(std::pow(double(roughness), 4));
  for (size_t i = 0; i < positions.size(); i++) positions[i] = mesh.GetPosition(i);
}
