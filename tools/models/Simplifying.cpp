#include "Simplifying.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <tuple>
#include <utility>

namespace {

constexpr float kLongestMove = .5f;  // units; the shade that is baked into a corner moves with it
constexpr float kRimWidth = .12f;    // units; an open edge holds like a face as wide that stands on it
constexpr float kMostTilt = .5f;     // cosine; a triangle keeps the light of the way it faced
constexpr size_t kFewest = 3;        // triangles round an edge and its ends; so nothing vanishes

// Tells for any place how far it is from some planes: the squares of the distances, each times the area of its plane.
class Planes {
 public:
  void Add(Vector3 normal, Vector3 through, float area) {
    const glm::dvec4 plane(normal, -dot(normal, through));
    m_sum += glm::outerProduct(plane, plane) * double(area);
  }
  void Add(const Planes& other) { m_sum += other.m_sum; }
  double CostOf(Vector3 place) const { return glm::dot(glm::dvec4(place, 1), m_sum * glm::dvec4(place, 1)); }

 private:
  glm::dmat4 m_sum{0};
};

// Triangles that share their points.
class Surface {
 public:
  Surface(const std::vector<Corner>& corners, const std::vector<bool>& isSeen, const std::vector<Vector3>& places) {
    std::map<std::tuple<float, float, float, int, int>, size_t> known;
    for (size_t i = 0; i < corners.size(); i++) {
      const auto [point, isNew] =
          known.try_emplace({places[i].x, places[i].y, places[i].z, corners[i].bone, corners[i].colour}, known.size());
      if (isNew) m_points.push_back({places[i], {}, {}});
      if (i % 3 == 0) m_triangles.emplace_back();
      m_triangles.back().points[i % 3] = point->second;
    }
    for (size_t i = 0; i < m_triangles.size(); i++)
      if (isSeen[i] && !m_triangles[i].IsGone()) AddFace(i);
    for (size_t i = 0; i < m_triangles.size(); i++)
      if (isSeen[i] && !m_triangles[i].IsGone()) AddRims(i);
  }

  // Makes the moves that cost no more than this, the cheap ones first.
  void Shrink(double mostCost) {
    for (double limit = mostCost / 256; limit <= mostCost; limit *= 2)
      for (size_t point = 0; point < m_points.size(); point++) MoveIfCheap(point, limit);
  }

  Vector3 GetPlace(size_t corner) const { return m_points[m_triangles[corner / 3].points[corner % 3]].place; }

 private:
  struct Point {
    Vector3 place;
    Planes planes;  // on which it, and all that were moved onto it, lay at first
    std::vector<size_t> triangles;
  };
  struct Triangle {
    std::array<size_t, 3> points{};
    Vector3 normal{0};  // at first
    bool Has(size_t point) const { return std::ranges::count(points, point); }
    bool IsGone() const { return points[0] == points[1] || points[1] == points[2] || points[2] == points[0]; }
  };

  // As long as twice the area.
  Vector3 FaceOf(const std::array<size_t, 3>& points) const {
    const Vector3 first = m_points[points[0]].place;
    return cross(m_points[points[1]].place - first, m_points[points[2]].place - first);
  }

  void AddFace(size_t index) {
    Triangle& triangle = m_triangles[index];
    const Vector3 face = FaceOf(triangle.points);
    triangle.normal = normalised(face);
    for (size_t point : triangle.points) {
      m_points[point].planes.Add(triangle.normal, m_points[point].place, length(face) * .5f);
      m_points[point].triangles.push_back(index);
    }
  }

  // Edges without a neighbour that goes on beyond them; the back of a cloth does not.
  void AddRims(size_t index) {
    const Triangle& triangle = m_triangles[index];
    for (size_t k = 0; k < 3; k++) {
      Point &from = m_points[triangle.points[k]], &to = m_points[triangle.points[(k + 1) % 3]];
      const auto goesOn = [&](size_t other) {
        return other != index && m_triangles[other].Has(triangle.points[(k + 1) % 3]) &&
               dot(m_triangles[other].normal, triangle.normal) > -.9f;
      };
      if (std::ranges::any_of(from.triangles, goesOn)) continue;
      const Vector3 out = normalised(cross(to.place - from.place, triangle.normal));
      for (Point* end : {&from, &to}) end->planes.Add(out, from.place, distance(from.place, to.place) * kRimWidth);
    }
  }

  void MoveIfCheap(size_t from, double limit) {
    size_t best = from;
    for (size_t triangle : m_points[from].triangles)
      for (size_t to : m_triangles[triangle].points) {
        const double cost = m_points[from].planes.CostOf(m_points[to].place);
        if (to != from && cost <= limit && MayMove(from, to)) best = to, limit = cost;
      }
    if (best != from) Move(from, best);
  }

  bool MayMove(size_t from, size_t to) const {
    if (distance(m_points[from].place, m_points[to].place) > kLongestMove) return false;
    size_t left =
        size_t(std::ranges::count_if(m_points[to].triangles, [&](size_t i) { return !m_triangles[i].Has(from); }));
    for (size_t index : m_points[from].triangles) {
      Triangle moved = m_triangles[index];
      if (moved.Has(to)) continue;
      std::ranges::replace(moved.points, from, to);
      if (dot(normalised(FaceOf(moved.points)), moved.normal) < kMostTilt) return false;
      left++;
    }
    return left >= kFewest;
  }

  void Move(size_t from, size_t to) {
    m_points[to].planes.Add(m_points[from].planes);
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

void simplify(const std::vector<Corner>& corners, const std::vector<bool>& isSeen, float roughness,
              std::vector<Vector3>& places) {
  Surface surface(corners, isSeen, places);
  surface.Shrink(std::pow(double(roughness), 4));
  for (size_t i = 0; i < places.size(); i++) places[i] = surface.GetPlace(i);
}
