#include <memory>

#include "engine/ground/TriangleCells.h"
#include "engine/objects/SceneObject.h"
#include "engine/walking/TileMesh.h"
#include "engine/walking/Walking.h"

namespace {

constexpr int kPiecesAFrame = 48;  // of holes that come or go; the rest waits for the next frame
constexpr float kReach = 100;      // how far from the mesh a way may begin or end

struct Ground {
  TileMesh mesh;
  TriangleCells land;
};
std::unique_ptr<Ground> s_ground;

uint32_t s_version = 0;
Vector3 s_changedLow{0}, s_changedHigh{0};  // by the last version

void tellChange(const Vector3& low, const Vector3& high) {
  s_changedLow = low, s_changedHigh = high;
  s_version++;
}

std::vector<WalkingObstacle*>& obstacles() {
  static std::vector<WalkingObstacle*> all;
  return all;
}

void putOnLand(Vector3& point) { point.y = WalkingMesh::GetHeight(point.x, point.z, point.y); }

}  // namespace

bool WalkingMesh::Use(WalkFile file) {
  Clear();
  auto ground = std::make_unique<Ground>();
  ground->land = TriangleCells(file.landCorners, file.landIndices);
  if (!ground->mesh.Make(std::move(file))) return false;
  s_ground = std::move(ground);
  return true;
}

void WalkingMesh::KeepTiles(WalkFile& file) { s_ground->mesh.KeepTiles(file); }

void WalkingMesh::Clear() {
  s_ground.reset();
  s_version += 2;  // whoever knew the old mesh knows nothing of the new one
  for (WalkingObstacle* obstacle : obstacles()) obstacle->m_holes.clear(), obstacle->m_isCarved = false;
}

bool WalkingMesh::IsLoaded() { return s_ground != nullptr; }
uint32_t WalkingMesh::GetVersion() { return s_version; }

bool WalkingMesh::HasChanged(uint32_t sinceVersion, Vector3 low, Vector3 high) {
  if (sinceVersion == s_version) return false;
  if (sinceVersion + 1 != s_version) return true;
  return low.x <= s_changedHigh.x && high.x >= s_changedLow.x && low.z <= s_changedHigh.z && high.z >= s_changedLow.z;
}

// ---- questions ----

float WalkingMesh::GetHeight(float x, float z, float otherwise) {
  float height;
  uint32_t triangle;
  return s_ground && s_ground->land.FindBelow(x, 1e9f, z, height, triangle) && height > 0 ? height : otherwise;
}

bool WalkingMesh::FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest) {
  Vector3 found;
  if (!s_ground || !s_ground->mesh.FindNearest(point, distance, areaMask, found)) return false;
  putOnLand(found);
  nearest = found;
  return true;
}

bool WalkingMesh::FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& corners) {
  corners.clear();
  if (!s_ground) return false;
  const TileMesh& mesh = s_ground->mesh;
  Vector3 start, end;
  const dtPolyRef first = mesh.FindNearest(from, kReach, kAnywhere, start);
  const dtPolyRef last = mesh.FindNearest(to, kReach, kAnywhere, end);
  if (first && last) mesh.FindWay(first, last, start, end, corners);
  for (Vector3& corner : corners) putOnLand(corner);
  return !corners.empty();
}

// ---- obstacles ----

void WalkingMesh::Update() {
  if (!s_ground) return;
  Vector3 low(1e9f), high(-1e9f);
  int pieces = 0;
  for (WalkingObstacle* obstacle : obstacles()) {
    if (obstacle->IsCurrent()) continue;
    if (pieces >= kPiecesAFrame) break;
    pieces += obstacle->Carve(s_ground->mesh, low, high);
  }
  if (!pieces) return;
  s_ground->mesh.Finish();
  tellChange(low, high);
}

void WalkingObstacle::Describe(ComponentFields<WalkingObstacle>& fields) {
  fields.Add("m_Size", &WalkingObstacle::m_Size)
      .Add("m_Centre", &WalkingObstacle::m_Centre)
      .Add("m_Carve", &WalkingObstacle::m_Carve);
}

void WalkingObstacle::OnCreate() { obstacles().push_back(this); }

void WalkingObstacle::OnDestroy() {
  std::erase(obstacles(), this);
  if (!s_ground || m_holes.empty()) return;
  s_ground->mesh.Close(m_holes);
  s_ground->mesh.Finish();
  tellChange(m_low, m_high);
}

bool WalkingObstacle::IsCurrent() const {
  const bool isWanted = m_Carve && IsActive();
  return isWanted == m_isCarved && (!isWanted || GetObject().GetMoves() == m_moves || HasSameGround());
}

bool WalkingObstacle::HasSameGround() const {
  const Matrix4& place = GetObject().GetLocalToWorld();
  for (int axis : {0, 2, 3})
    if (distance(Vector3(place[axis]), Vector3(m_place[axis])) > .001f) return false;
  return true;
}

int WalkingObstacle::Carve(TileMesh& mesh, Vector3& low, Vector3& high) {
  const auto widen = [&] { low = glm::min(low, m_low), high = glm::max(high, m_high); };
  int pieces = int(m_holes.size());
  if (m_isCarved) widen();
  mesh.Close(m_holes);
  m_isCarved = m_Carve && IsActive();
  if (!m_isCarved) return pieces;

  m_moves = GetObject().GetMoves();
  const Matrix4& toWorld = m_place = GetObject().GetLocalToWorld();
  const Vector3 middle = transformPoint(toWorld, m_Centre);
  const float reach = glm::length(transformDirection(toWorld, m_Size)) * .5f + WalkFile::kRadius;
  m_low = middle - reach, m_high = middle + reach;
  widen();
  mesh.Carve(toWorld, m_Centre, m_Size, m_holes);
  return pieces + int(m_holes.size());
}
