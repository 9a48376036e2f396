#include <algorithm>
#include <bit>
#include <cmath>
#include <memory>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshBuilder.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCache.h>

#include "engine/base/Log.h"
#include "engine/ground/TriangleCells.h"
#include "engine/objects/SceneObject.h"
#include "engine/walking/PackedLayers.h"
#include "engine/walking/WalkFile.h"
#include "engine/walking/Walking.h"

namespace {

constexpr int kMostHoles = 2048;   // at once; the cache looks at every place for one whenever it builds a tile
constexpr int kMostRequests = 16;  // that the tile cache carves reliably in one go; more of them get lost
constexpr int kRequestsAFrame = 48;
constexpr int kMostSearched = 8192;  // polygons a way may look at
constexpr int kMostPolygons = 1024, kMostCorners = 256;
constexpr float kNearBox = .5f;  // half the side of the first box that is searched
constexpr float kReach = 100;    // how far from the mesh a way may begin or end

constexpr size_t wholeEights(size_t size) { return (size + 7) & ~size_t(7); }

// Memory for building one tile; the cache begins anew before each.
class TileMemory final : public dtTileCacheAlloc {
 public:
  void reset() override { m_used = 0; }
  void* alloc(size_t size) override {
    const size_t at = m_used;
    m_used += (size + 15) & ~size_t(15);
    return m_used <= kSize ? m_bytes.get() + at : nullptr;
  }
  void free(void*) override {}

 private:
  static constexpr size_t kSize = 1 << 20;
  std::unique_ptr<uint8_t[]> m_bytes = std::make_unique<uint8_t[]>(kSize);
  size_t m_used = 0;
};

class MarkAsWalkable final : public dtTileCacheMeshProcess {
 public:
  void process(dtNavMeshCreateParams* tile, uint8_t* areas, uint16_t* flags) override {
    std::fill(areas, areas + tile->polyCount, uint8_t(0));
    std::fill(flags, flags + tile->polyCount, uint16_t(WalkingMesh::kWalkable));  // those without flags are never found
  }
};

template <class T, void (*Free)(T*)>
struct Freeing {
  void operator()(T* thing) const { Free(thing); }
};

struct Ground {
  PackedLayers packing;
  TileMemory memory;
  MarkAsWalkable mark;
  // Cache and mesh use them where they are.
  std::vector<std::string> layers;
  std::string tiles;
  std::unique_ptr<dtTileCache, Freeing<dtTileCache, dtFreeTileCache>> cache{dtAllocTileCache()};
  std::unique_ptr<dtNavMesh, Freeing<dtNavMesh, dtFreeNavMesh>> mesh{dtAllocNavMesh()};
  std::unique_ptr<dtNavMeshQuery, Freeing<dtNavMeshQuery, dtFreeNavMeshQuery>> query{dtAllocNavMeshQuery()};
  TriangleCells land;

  bool Make(WalkFile file);
  bool AddTiles(const std::vector<uint32_t>& sizes);
};
std::unique_ptr<Ground> s_ground;
uint32_t s_version = 0;
Vector3 s_changedLow{0}, s_changedHigh{0};  // by the last version

bool Ground::Make(WalkFile file) {
  layers = std::move(file.layers);
  tiles = std::move(file.tiles);
  land = TriangleCells(file.landCorners, file.landIndices);
  dtTileCacheParams cells{};
  std::copy(&file.corner.x, &file.corner.x + 3, cells.orig);
  cells.cs = WalkFile::kCell, cells.ch = WalkFile::kCellHeight;
  cells.width = cells.height = WalkFile::kTileCells;
  cells.walkableHeight = WalkFile::kHeight, cells.walkableRadius = WalkFile::kRadius,
  cells.walkableClimb = WalkFile::kClimb;
  cells.maxSimplificationError = .5f;
  cells.maxTiles = std::max(int(layers.size()), 1);
  cells.maxObstacles = kMostHoles;
  dtNavMeshParams polygons{};
  std::copy(cells.orig, cells.orig + 3, polygons.orig);
  polygons.tileWidth = polygons.tileHeight = WalkFile::kTile;
  const int bits = std::min(14, int(std::bit_width(uint32_t(cells.maxTiles - 1))));
  polygons.maxTiles = 1 << bits, polygons.maxPolys = 1 << (22 - bits);
  if (dtStatusFailed(cache->init(&cells, &memory, &packing, &mark)) || dtStatusFailed(mesh->init(&polygons)) ||
      dtStatusFailed(query->init(mesh.get(), kMostSearched)))
    return false;
  for (std::string& layer : layers) {
    auto* data = reinterpret_cast<uint8_t*>(layer.data());
    dtCompressedTileRef tile;
    if (dtStatusFailed(cache->addTile(data, int(layer.size()), 0, &tile))) return false;
    if (tiles.empty() && dtStatusFailed(cache->buildNavMeshTile(tile, mesh.get()))) return false;
  }
  return AddTiles(file.tileSizes);
}

bool Ground::AddTiles(const std::vector<uint32_t>& sizes) {
  size_t at = 0;
  for (uint32_t size : sizes) {
    if (size > tiles.size() - at) return false;
    auto* data = reinterpret_cast<uint8_t*>(tiles.data() + at);
    if (dtStatusFailed(mesh->addTile(data, int(size), 0, 0, nullptr))) return false;
    at += wholeEights(size);
  }
  return true;
}

// ---- holes ----

std::vector<WalkingObstacle*>& obstacles() {
  static std::vector<WalkingObstacle*> all;
  return all;
}

// The tile cache refuses more requests than it can keep and carves boxes only in part that lie across many tiles; so
// boxes are cut into pieces that are no larger than a tile.
class Carver {
 public:
  // The box in the space of the object, seen from above.
  static void Carve(const WalkingObstacle& obstacle, std::vector<uint32_t>& holes) {
    const Matrix4& toWorld = obstacle.GetObject().GetLocalToWorld();
    const Vector3 right(toWorld[0]), up(toWorld[1]), ahead(toWorld[2]);
    const Vector3 scale(glm::length(right), glm::length(up), glm::length(ahead));
    // Walkers are as wide as their radius; the cache itself does not allow for that.
    const Vector3 size = glm::abs(obstacle.m_Size * scale) + 2 * WalkFile::kRadius;
    const float yaw = std::atan2(ahead.x, ahead.z), turns = yaw / (kPi / 2);
    const bool isUpright = std::abs(turns - std::round(turns)) < .001f;
    const float most = isUpright ? WalkFile::kTile : WalkFile::kTile / 1.5f;  // a turned box reaches further
    const auto pieces = [&](float length) { return std::max(int(std::ceil(length / most - .01f)), 1); };
    const int columns = pieces(size.x), rows = pieces(size.z);
    const Vector3 piece(size.x / float(columns), size.y, size.z / float(rows));
    const Vector3 alongX = normalised(right), alongZ = normalised(ahead);
    const Vector3 middle = transformPoint(toWorld, obstacle.m_Centre);
    for (int row = 0; row < rows; row++)
      for (int column = 0; column < columns; column++) {
        const Vector3 at = middle + alongX * (piece.x * (float(column) + .5f) - size.x * .5f) +
                           alongZ * (piece.z * (float(row) + .5f) - size.z * .5f);
        const Vector3 half = piece * .5f;
        dtObstacleRef hole = 0;
        if (isUpright) {
          const Vector3 reach = glm::abs(alongX) * half.x + glm::abs(alongZ) * half.z + kUp * half.y;
          const Vector3 low = at - reach, high = at + reach;
          s_ground->cache->addBoxObstacle(&low.x, &high.x, &hole);
        } else {
          s_ground->cache->addBoxObstacle(&at.x, &half.x, yaw, &hole);
        }
        if (hole)
          holes.push_back(hole);
        else
          logError("There is no room for another hole in the walking mesh");
        Requested();
      }
  }

  static void Close(std::vector<uint32_t>& holes) {
    for (uint32_t hole : holes) {
      s_ground->cache->removeObstacle(hole);
      Requested();
    }
    holes.clear();
  }

  static void Finish() {
    bool isCurrent = false;
    while (!isCurrent)
      if (dtStatusFailed(s_ground->cache->update(0, s_ground->mesh.get(), &isCurrent))) break;
    s_waiting = 0;
  }

  static int s_requests;  // in this frame

 private:
  static void Requested() {
    s_requests++;
    if (++s_waiting == kMostRequests) Finish();
  }
  static int s_waiting;
};
int Carver::s_requests = 0, Carver::s_waiting = 0;

// ---- questions ----

dtPolyRef findPolygon(const Vector3& point, float reach, const dtQueryFilter& filter, Vector3& nearest) {
  const Vector3 box(reach, std::max(reach, 4.f), reach);
  dtPolyRef polygon = 0;
  s_ground->query->findNearestPoly(&point.x, &box.x, &filter, &polygon, &nearest.x);
  return polygon;
}

// The library looks at all polygons whose own box meets the box that is searched. A small box costs little, but what it
// finds may lie outside of it and something nearer may not have been seen: then the box grows to that distance.
dtPolyRef findNearestPolygon(const Vector3& point, float limit, const dtQueryFilter& filter, Vector3& nearest) {
  for (float reach = std::min(kNearBox, limit);;) {
    const dtPolyRef polygon = findPolygon(point, reach, filter, nearest);
    const float away = polygon ? distance(point, nearest) : 0;
    if (polygon && (away <= reach || reach >= limit)) return away <= limit ? polygon : 0;
    if (reach >= limit) return 0;
    reach = std::min(polygon ? away * 1.001f : reach * 4, limit);
  }
}

void putOnLand(Vector3& point) { point.y = WalkingMesh::GetHeight(point.x, point.z, point.y); }

}  // namespace

bool WalkingMesh::Use(WalkFile file) {
  Clear();
  auto ground = std::make_unique<Ground>();
  if (!ground->Make(std::move(file))) return false;
  s_ground = std::move(ground);
  return true;
}

void WalkingMesh::KeepTiles(WalkFile& file) {
  const dtNavMesh& mesh = *s_ground->mesh;
  for (int i = 0; i < mesh.getMaxTiles(); i++) {
    const dtMeshTile* tile = mesh.getTile(i);
    if (!tile->header) continue;
    file.tileSizes.push_back(uint32_t(tile->dataSize));
    file.tiles.append(reinterpret_cast<const char*>(tile->data), size_t(tile->dataSize));
    file.tiles.resize(wholeEights(file.tiles.size()));
  }
}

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

float WalkingMesh::GetHeight(float x, float z, float otherwise) {
  float height;
  uint32_t triangle;
  return s_ground && s_ground->land.FindBelow(x, 1e9f, z, height, triangle) && height > 0 ? height : otherwise;
}

bool WalkingMesh::FindNearest(Vector3 point, float distance, int areaMask, Vector3& nearest) {
  if (!s_ground) return false;
  dtQueryFilter filter;
  filter.setIncludeFlags(uint16_t(areaMask));
  Vector3 found;
  if (!findNearestPolygon(point, distance, filter, found)) return false;
  putOnLand(found);
  nearest = found;
  return true;
}

bool WalkingMesh::FindWay(Vector3 from, Vector3 to, std::vector<Vector3>& corners) {
  corners.clear();
  if (!s_ground) return false;
  const dtQueryFilter filter;
  Vector3 start, end;
  const dtPolyRef first = findNearestPolygon(from, kReach, filter, start),
                  last = findNearestPolygon(to, kReach, filter, end);
  dtPolyRef polygons[kMostPolygons];
  int count = 0;
  const dtNavMeshQuery& query = *s_ground->query;
  if (!first || !last ||
      dtStatusFailed(query.findPath(first, last, &start.x, &end.x, &filter, polygons, &count, kMostPolygons)) ||
      count == 0)
    return false;
  if (polygons[count - 1] != last) {  // as near as one can get
    const Vector3 wanted = end;
    if (dtStatusFailed(query.closestPointOnPoly(polygons[count - 1], &wanted.x, &end.x, nullptr))) return false;
  }
  int corner = 0;
  corners.resize(kMostCorners);
  if (dtStatusFailed(query.findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &corner,
                                            kMostCorners)))
    corner = 0;
  corners.resize(size_t(corner));
  for (Vector3& point : corners) putOnLand(point);
  return !corners.empty();
}

// ---- obstacles ----

void WalkingMesh::Update() {
  if (!s_ground) return;
  Carver::s_requests = 0;
  Vector3 low(1e9f), high(-1e9f);
  const auto mark = [&](const WalkingObstacle& obstacle) {
    low = glm::min(low, obstacle.m_low), high = glm::max(high, obstacle.m_high);
  };
  for (WalkingObstacle* obstacle : obstacles()) {
    const bool isWanted = obstacle->m_Carve && obstacle->IsActive();
    const uint32_t moves = isWanted ? obstacle->GetObject().GetMoves() : 0;
    if (isWanted == obstacle->m_isCarved && (!isWanted || moves == obstacle->m_moves)) continue;
    if (Carver::s_requests >= kRequestsAFrame) break;  // the rest in the next frame
    if (obstacle->m_isCarved) mark(*obstacle);
    Carver::Close(obstacle->m_holes);
    obstacle->m_isCarved = isWanted;
    if (!isWanted) continue;
    obstacle->m_moves = moves;
    const Matrix4& toWorld = obstacle->GetObject().GetLocalToWorld();
    const float reach = glm::length(transformDirection(toWorld, obstacle->m_Size)) * .5f + WalkFile::kRadius;
    const Vector3 middle = transformPoint(toWorld, obstacle->m_Centre);
    obstacle->m_low = middle - reach, obstacle->m_high = middle + reach;
    mark(*obstacle);
    Carver::Carve(*obstacle, obstacle->m_holes);
  }
  if (!Carver::s_requests) return;
  Carver::Finish();
  s_changedLow = low, s_changedHigh = high;
  s_version++;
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
  Carver::Close(m_holes);
  Carver::Finish();
  s_changedLow = m_low, s_changedHigh = m_high;
  s_version++;
}
