/*
 * Holds the one mesh in use with its terrain triangles, answers queries about heights, nearest
 * points and paths, and carries changes of obstacles into the mesh. Obstacles enter themselves in
 * a shared list, and Update compares them with what the mesh holds and adds those that differ
 * anew. A batch of changes raises the version and records its bounds, from which a caller can tell
 * whether its path is affected.
 */
#include <memory>

#include "engine/ground/TriangleCells.h"
#include "engine/navigation/Navigation.h"
#include "engine/navigation/TiledNavMesh.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"

namespace {

constexpr int kMaxTilesPerFrame = 24;   // that are rebuilt after changes of obstacles
constexpr float kMaxEndDistance = 100;  // units between the mesh and the start or end of a path

struct Ground {
  TiledNavMesh mesh;
  TriangleCells land;
};
std::unique_ptr<Ground> s_ground;

uint32_t s_version = 0;
Vector3 s_changedLow{0}, s_changedHigh{0};  // the bounds of the last change

void recordChange(const Vector3& low, const Vector3& high) {
  s_changedLow = low;
  s_changedHigh = high;
  s_version++;
}

std::vector<NavObstacle*>& obstacles() {
  static std::vector<NavObstacle*> all;
  return all;
}

void snapToTerrain(Vector3& point) { point.y = NavMesh::GetHeight(point.x, point.z, point.y); }

}  // namespace

bool NavMesh::Use(NavMeshFile file) {
  Clear();
  auto ground = std::make_unique<Ground>();
  // Must come before the call of Make, which takes the file's contents away.
  ground->land = TriangleCells(file.landCorners, file.landIndices);
  if (!ground->mesh.Make(std::move(file))) return false;
  s_ground = std::move(ground);
  return true;
}

void NavMesh::StoreTiles(NavMeshFile& file) { s_ground->mesh.StoreTiles(file); }

void NavMesh::Clear() {
  s_ground.reset();
  s_version += 2;  // makes every earlier version count as changed everywhere
  // The ids belonged to the mesh that is gone. With 0, wanted obstacles no longer count as
  // current, so Update adds them to the next mesh.
  for (NavObstacle* obstacle : obstacles()) obstacle->m_id = 0;
}

bool NavMesh::IsLoaded() { return s_ground != nullptr; }
uint32_t NavMesh::GetVersion() { return s_version; }

// Only the bounds of the latest change are kept. With s_version at 8, a caller at 8 gets false,
// one at 7 a test of the boxes in x and z, where touching counts, and one at 6 true, because the
// bounds of change 7 are gone.
bool NavMesh::HasChanged(uint32_t sinceVersion, Vector3 low, Vector3 high) {
  if (sinceVersion == s_version) return false;
  if (sinceVersion + 1 != s_version) return true;
  return low.x <= s_changedHigh.x && high.x >= s_changedLow.x && low.z <= s_changedHigh.z && high.z >= s_changedLow.z;
}

// ---- queries ----

float NavMesh::GetHeight(float x, float z, float otherwise) {
  float height;
  uint32_t triangle;
  // The search starts far above the terrain. A height of 0 or less gives `otherwise`, just as a
  // miss does.
  return s_ground && s_ground->land.FindBelow(x, 1e9f, z, height, triangle) && height > 0 ? height : otherwise;
}

bool NavMesh::FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest) {
  Vector3 found;
  if (!s_ground || !s_ground->mesh.FindNearest(point, distance, areaMask, found)) return false;
  snapToTerrain(found);
  nearest = found;
  return true;
}

bool NavMesh::FindPath(Vector3 from, Vector3 to, std::vector<Vector3>& corners, bool mayCrossObstacles) {
  corners.clear();
  if (!s_ground) return false;
  TiledNavMesh& mesh = s_ground->mesh;
  bool isComplete;
  // Runs at most twice, since OpenWideObstacles returns true only once per mesh. It rebuilds
  // tiles, which makes polygon references stale, so both ends are looked up again.
  do {
    Vector3 start, end;
    const dtPolyRef first = mesh.FindNearest(from, kMaxEndDistance, kAnywhere, start);
    const dtPolyRef last = mesh.FindNearest(to, kMaxEndDistance, kAnywhere, end);
    if (!first || !last) return false;
    isComplete = mesh.FindPath(first, last, start, end, mayCrossObstacles, corners);
  } while (!isComplete && mayCrossObstacles && mesh.OpenWideObstacles());  // houses enclose one of the ends
  for (Vector3& corner : corners) snapToTerrain(corner);
  return !corners.empty();
}

// ---- obstacles ----

void NavMesh::Update() {
  if (!s_ground) return;
  TiledNavMesh& mesh = s_ground->mesh;
  Vector3 low(1e9f), high(-1e9f);
  static std::vector<NavObstacle*> leaving;  // destroyed in this frame; their replacements come later in the list
  leaving.clear();
  for (NavObstacle* obstacle : obstacles()) {
    if (!obstacle->IsAlive()) {
      leaving.push_back(obstacle);
      continue;
    }
    if (obstacle->IsCurrent() || obstacle->TakeOver(leaving)) continue;
    // Obstacles that are not reached stay outdated and get their turn in a later Update. The limit
    // is tested before adding, so the last obstacle may exceed it.
    if (mesh.CountOutdatedTiles() >= kMaxTilesPerFrame) break;
    obstacle->Remove(mesh, low, high);
    obstacle->Add(mesh, low, high);
  }
  // Waits until the loop is over, so that replacements can take over ids first.
  for (NavObstacle* obstacle : leaving) obstacle->Remove(mesh, low, high);
  if (low.x > high.x) return;
  mesh.Finish();
  recordChange(low, high);
}

void NavObstacle::Describe(ComponentFields<NavObstacle>& fields) {
  fields.Add("m_Size", &NavObstacle::m_Size)
      .Add("m_Centre", &NavObstacle::m_Centre)
      .Add("m_Carve", &NavObstacle::m_Carve);
}

void NavObstacle::OnCreate() { obstacles().push_back(this); }

// Leaves the list first, so that Update never meets a dangling pointer. The id is already 0 after
// a takeover or a removal by Update; otherwise the tiles are rebuilt at once.
void NavObstacle::OnDestroy() {
  std::erase(obstacles(), this);
  if (!s_ground || !m_id) return;
  s_ground->mesh.RemoveObstacle(m_id);
  s_ground->mesh.Finish();
  recordChange(m_low, m_high);
}

// An unchanged move count spares computing the outline. m_outline stays as it was on adding, so
// slow drift adds up until it exceeds the tolerance.
bool NavObstacle::IsCurrent() const {
  constexpr float kTolerance = .001f;
  const bool isWanted = m_Carve && IsActive();
  return isWanted == (m_id != 0) &&
         (!isWanted || GetObject().GetMoves() == m_moves || FindOutline().IsNear(m_outline, kTolerance));
}

NavObstacle::Outline NavObstacle::FindOutline() const {
  const Matrix4& toWorld = GetObject().GetLocalToWorld();
  return {transformPoint(toWorld, {m_Centre.x, 0, m_Centre.z}),
          transformDirection(toWorld, Vector3(m_Size.x / 2, 0, 0)),
          transformDirection(toWorld, Vector3(0, 0, m_Size.z / 2))};
}

bool NavObstacle::Outline::IsNear(const Outline& other, float tolerance) const {
  return distance(middle, other.middle) < tolerance && distance(alongX, other.alongX) < tolerance &&
         distance(alongZ, other.alongZ) < tolerance;
}

// Swapping ids keeps the marked area without rebuilding a tile, and leaves the other with 0, so
// that its removal does nothing. Outline and bounds come from the other, since they describe what
// the mesh holds. Storing the move count makes IsCurrent accept the small difference until the
// object moves.
bool NavObstacle::TakeOver(const std::vector<NavObstacle*>& leaving) {
  if (leaving.empty() || m_id || !m_Carve || !IsActive()) return false;
  constexpr float kTolerance = .05f;
  const Outline outline = FindOutline();
  for (NavObstacle* other : leaving) {
    if (!other->m_id || !other->m_outline.IsNear(outline, kTolerance)) continue;
    std::swap(m_id, other->m_id);
    m_outline = other->m_outline;
    m_low = other->m_low;
    m_high = other->m_high;
    m_moves = GetObject().GetMoves();
    return true;
  }
  return false;
}

void NavObstacle::Remove(TiledNavMesh& mesh, Vector3& low, Vector3& high) {
  if (!m_id) return;
  low = glm::min(low, m_low);
  high = glm::max(high, m_high);
  mesh.RemoveObstacle(m_id);
  m_id = 0;
}

void NavObstacle::Add(TiledNavMesh& mesh, Vector3& low, Vector3& high) {
  if (!m_Carve || !IsActive()) return;
  m_moves = GetObject().GetMoves();
  m_outline = FindOutline();
  const Matrix4& toWorld = GetObject().GetLocalToWorld();
  // Half the box's diagonal covers it at any rotation: an unscaled size of (4, 2, 4) has length 6,
  // so the reach is 3 + .1.
  const float reach = glm::length(transformDirection(toWorld, m_Size)) * .5f + NavMeshFile::kRadius;
  m_low = m_outline.middle - reach;
  m_high = m_outline.middle + reach;
  low = glm::min(low, m_low);
  high = glm::max(high, m_high);
  m_id = mesh.AddObstacle(toWorld, m_Centre, m_Size);
}
