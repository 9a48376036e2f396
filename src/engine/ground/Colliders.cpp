/*
 * Casts world-space rays against the active colliders. Colliders join a shared list in OnCreate
 * and leave it in OnDestroy; forHits walks this list, filters by bounding box and then calls the
 * exact Intersects. Boxes are tested in their own space, meshes against a world-space grid that
 * GetCells rebuilds when needed. Nearest and All differ only in which hits they keep.
 */
#include "engine/ground/Colliders.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

static std::vector<Collider*>& colliders() {
  static std::vector<Collider*> all;
  return all;
}

void Collider::OnCreate() { colliders().push_back(this); }
// The list holds plain pointers, so a collider must leave it before its memory is freed.
void Collider::OnDestroy() { std::erase(colliders(), this); }

bool Collider::IntersectsBelow(float x, float fromHeight, float z, Hit& hit) const {
  return Intersects({{x, fromHeight, z}, -kUp}, hit);
}

// ---- boxes ----

// The part of a ray inside an axis-aligned box, and the axis and side through which it enters.
struct Passage {
  // `enters` starts at 0, so parts of the box behind the origin do not count. A ray that starts
  // inside enters at 0 and keeps the default axis and side, which give an upward normal.
  float enters = 0, leaves = 1e30f;
  int axis = 1;
  float side = 1;
};
// Intersects the stretches in which the ray is between the two faces of each axis. With x from -2
// to 2, a ray from x = -5 with direction 1 enters at 3 and leaves at 7, through the side -1. The
// ray misses if the latest entry lies beyond the earliest exit.
static bool passes(const Ray& ray, Vector3 low, Vector3 high, Passage& passage) {
  for (int axis = 0; axis < 3; axis++) {
    const float origin = ray.origin[axis], ahead = ray.direction[axis];
    // A ray parallel to these faces never crosses them, and dividing by 0 must be avoided. It only
    // needs to start between them.
    if (ahead == 0) {
      if (origin < low[axis] || origin > high[axis]) return false;
      continue;
    }
    const float near = ((ahead > 0 ? low : high)[axis] - origin) / ahead;
    const float far = ((ahead > 0 ? high : low)[axis] - origin) / ahead;
    if (near > passage.enters) {
      passage.enters = near;
      passage.axis = axis;
      passage.side = ahead > 0 ? -1.f : 1.f;
    }
    passage.leaves = std::min(passage.leaves, far);
  }
  return passage.enters <= passage.leaves;
}

void BoxCollider::Describe(ComponentFields<BoxCollider>& fields) {
  fields.Add("m_Size", &BoxCollider::m_Size).Add("m_Centre", &BoxCollider::m_Centre);
}

bool BoxCollider::Intersects(const Ray& ray, Hit& hit) const {
  const Matrix4& toWorld = GetObject().GetLocalToWorld();
  const Matrix4 toLocal = inverted(toWorld);
  const Ray local{transformPoint(toLocal, ray.origin), transformDirection(toLocal, ray.direction)};
  Passage passage;
  if (!passes(local, m_Centre - m_Size * .5f, m_Centre + m_Size * .5f, passage)) return false;
  Vector3 normal(0);
  normal[passage.axis] = passage.side;
  // Normals are transformed by the inverse transpose, to allow for the object's scale.
  hit.normal = normalised(Vector3(glm::transpose(toLocal) * Vector4(normal, 0)));
  // The distance found in local space also holds in world space, because the same matrix moves the
  // origin and the direction: a point at parameter t stays at t. This would break if the local
  // direction were normalised.
  hit.distance = passage.enters;
  hit.point = ray.At(passage.enters);
  return true;
}

void BoxCollider::GetBounds(Vector3& low, Vector3& high) const {
  const Matrix4& toWorld = GetObject().GetLocalToWorld();
  const Vector3 middle = transformPoint(toWorld, m_Centre);
  // Adds up how far the three edges reach along each world axis, whatever their sign. A box of 4
  // by 2 turned by 45 degrees about y reaches (.707 * 4 + .707 * 2) / 2 = 2.12 from its middle in
  // x.
  const Vector3 half = (glm::abs(Vector3(toWorld[0])) * m_Size.x + glm::abs(Vector3(toWorld[1])) * m_Size.y +
                        glm::abs(Vector3(toWorld[2])) * m_Size.z) *
                       .5f;
  low = middle - half;
  high = middle + half;
}

// ---- triangles ----

void MeshCollider::SetTriangles(std::vector<Vector3> corners, std::vector<uint32_t> indices) {
  m_corners = std::move(corners);
  m_indices = std::move(indices);
  m_areCellsStale = true;
}

// Rebuilds the grid if the triangles were replaced or the object's move count differs from the one
// it was built for. Several moves between two queries cost one rebuild.
const TriangleCells& MeshCollider::GetCells() const {
  const uint32_t moves = GetObject().GetMoves();
  if (!m_areCellsStale && moves == m_moves) return m_cells;
  // Works on a copy, as m_corners must stay in the object's space. Otherwise the next rebuild
  // would transform the corners twice.
  std::vector<Vector3> corners = m_corners;
  for (Vector3& corner : corners) corner = transformPoint(GetObject().GetLocalToWorld(), corner);
  m_cells = TriangleCells(corners, m_indices);
  m_moves = moves;
  m_areCellsStale = false;
  return m_cells;
}

bool MeshCollider::Intersects(const Ray& ray, Hit& hit) const {
  // The base class forwards IntersectsBelow to Intersects, the opposite direction. Without the
  // override below, the two would call each other forever.
  if (ray.direction == -kUp) return IntersectsBelow(ray.origin.x, ray.origin.y, ray.origin.z, hit);
  TriangleCells::Hit found;
  const TriangleCells& cells = GetCells();
  if (!cells.CastRay(ray, found)) return false;
  // The collider stays null here; forHits fills it in.
  hit = {ray.At(found.distance), cells.GetNormal(found.triangle), found.distance, nullptr};
  return true;
}

bool MeshCollider::IntersectsBelow(float x, float fromHeight, float z, Hit& hit) const {
  const TriangleCells& cells = GetCells();
  float height;
  uint32_t triangle;
  if (!cells.FindBelow(x, fromHeight, z, height, triangle)) return false;
  hit = {{x, height, z}, cells.GetNormal(triangle), fromHeight - height, nullptr};
  return true;
}

void MeshCollider::GetBounds(Vector3& low, Vector3& high) const {
  low = GetCells().GetLow();
  high = GetCells().GetHigh();
}

// ---- queries ----

// Calls `visit` with the hit of every active collider that the ray meets.
template <class Visit>
static void forHits(const Ray& ray, Visit visit) {
  for (Collider* collider : colliders()) {
    if (!collider->IsActive()) continue;
    Vector3 low, high;
    // For a mesh this already brings the grid up to date, so the Intersects that follows reuses
    // it.
    collider->GetBounds(low, high);
    Passage passage;
    Collider::Hit hit;
    // The box is slightly enlarged, so that rounding errors here cannot hide a hit.
    if (!passes(ray, low - .001f, high + .001f, passage) || !collider->Intersects(ray, hit)) continue;
    hit.collider = collider;
    visit(hit);
  }
}

bool RayCasts::Nearest(const Ray& ray, Collider::Hit& hit) {
  // Null means that nothing was hit yet, so an old distance in the caller's `hit` is not compared.
  // Of two equally distant hits, the first one found stays.
  hit.collider = nullptr;
  forHits(ray, [&](const Collider::Hit& found) {
    if (!hit.collider || found.distance < hit.distance) hit = found;
  });
  return hit.collider;
}

const std::vector<Collider::Hit>& RayCasts::All(const Ray& ray) {
  // Below returns this same buffer through All, so a call to either function overwrites the
  // earlier result of both.
  static std::vector<Collider::Hit> hits;
  hits.clear();
  forHits(ray, [](const Collider::Hit& hit) { hits.push_back(hit); });
  return hits;
}

const std::vector<Collider::Hit>& RayCasts::Below(float x, float z, float fromHeight) {
  return All({{x, fromHeight, z}, -kUp});
}
