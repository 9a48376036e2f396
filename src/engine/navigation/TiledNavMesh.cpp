#include "engine/navigation/TiledNavMesh.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include "engine/base/Log.h"
#include "engine/navigation/Navigation.h"

constexpr int kMaxHoles = 2048;     // the tile cache scans every obstacle slot whenever it builds a tile
constexpr int kMaxRequests = 16;    // the tile cache drops requests beyond this many per update
constexpr int kMaxSearched = 8192;  // polygons that a path search may visit
constexpr int kMaxPolygons = 1024, kMaxCorners = 256;
constexpr float kNearBox = .5f;  // half the side of the first box that is searched

static constexpr size_t roundUpToEight(size_t size) { return (size + 7) & ~size_t(7); }

void* TiledNavMesh::TileMemory::alloc(size_t size) {
  const size_t at = m_used;
  m_used += (size + 15) & ~size_t(15);
  return m_used <= kSize ? m_bytes.get() + at : nullptr;
}

void TiledNavMesh::MarkAsWalkable::process(dtNavMeshCreateParams* tile, uint8_t* areas, uint16_t* flags) {
  std::fill(areas, areas + tile->polyCount, uint8_t(0));
  std::fill(flags, flags + tile->polyCount, uint16_t(NavMesh::kWalkable));  // those without flags are never found
}

// ---- making ----

bool TiledNavMesh::Make(NavMeshFile file) {
  m_layers = std::move(file.layers);
  m_tiles = std::move(file.tiles);
  if (!Open(file)) return false;
  for (std::string& layer : m_layers) {
    auto* data = reinterpret_cast<uint8_t*>(layer.data());
    dtCompressedTileRef tile;
    if (dtStatusFailed(m_cache->addTile(data, int(layer.size()), 0, &tile))) return false;
    if (m_tiles.empty() && dtStatusFailed(m_cache->buildNavMeshTile(tile, m_mesh.get()))) return false;
  }
  return AddTiles(file.tileSizes);
}

bool TiledNavMesh::Open(const NavMeshFile& file) {
  dtTileCacheParams cells{};
  std::copy(&file.corner.x, &file.corner.x + 3, cells.orig);
  cells.cs = NavMeshFile::kCell;
  cells.ch = NavMeshFile::kCellHeight;
  cells.width = cells.height = NavMeshFile::kTileCells;
  cells.walkableHeight = NavMeshFile::kHeight;
  cells.walkableRadius = NavMeshFile::kRadius;
  cells.walkableClimb = NavMeshFile::kClimb;
  cells.maxSimplificationError = .5f;
  cells.maxTiles = std::max(int(m_layers.size()), 1);
  cells.maxObstacles = kMaxHoles;
  dtNavMeshParams polygons{};
  std::copy(cells.orig, cells.orig + 3, polygons.orig);
  polygons.tileWidth = polygons.tileHeight = NavMeshFile::kTile;
  // A polygon reference has 22 bits for the tile's and the polygon's index together.
  const int bits = std::min(14, int(std::bit_width(uint32_t(cells.maxTiles - 1))));
  polygons.maxTiles = 1 << bits;
  polygons.maxPolys = 1 << (22 - bits);
  return dtStatusSucceed(m_cache->init(&cells, &m_memory, &m_compressor, &m_walkable)) &&
         dtStatusSucceed(m_mesh->init(&polygons)) && dtStatusSucceed(m_query->init(m_mesh.get(), kMaxSearched));
}

bool TiledNavMesh::AddTiles(const std::vector<uint32_t>& sizes) {
  size_t at = 0;
  for (uint32_t size : sizes) {
    if (size > m_tiles.size() - at) return false;
    auto* data = reinterpret_cast<uint8_t*>(m_tiles.data() + at);
    if (dtStatusFailed(m_mesh->addTile(data, int(size), 0, 0, nullptr))) return false;
    at += roundUpToEight(size);
  }
  return true;
}

void TiledNavMesh::StoreTiles(NavMeshFile& file) const {
  const dtNavMesh& mesh = *m_mesh;
  for (int i = 0; i < mesh.getMaxTiles(); i++) {
    const dtMeshTile* tile = mesh.getTile(i);
    if (!tile->header) continue;
    file.tileSizes.push_back(uint32_t(tile->dataSize));
    file.tiles.append(reinterpret_cast<const char*>(tile->data), size_t(tile->dataSize));
    file.tiles.resize(roundUpToEight(file.tiles.size()));
  }
}

// ---- holes ----

// The cache carves a box only in part when it lies across many tiles, so boxes are cut into pieces no larger than a
// tile.
void TiledNavMesh::Carve(const Matrix4& toWorld, Vector3 centre, Vector3 size, std::vector<uint32_t>& holes) {
  const Vector3 right(toWorld[0]), up(toWorld[1]), ahead(toWorld[2]);
  const Vector3 alongX = normalised(right), alongZ = normalised(ahead), middle = transformPoint(toWorld, centre);
  const Vector3 margin(NavMeshFile::kRadius, NavMeshFile::kClimb, NavMeshFile::kRadius);
  const Vector3 grown =
      glm::abs(size * Vector3(glm::length(right), glm::length(up), glm::length(ahead))) + 2.f * margin;

  const float yaw = std::atan2(ahead.x, ahead.z), quarters = yaw / (kPi / 2);
  const bool isSlanted = std::abs(quarters - std::round(quarters)) > .001f;
  // The corners of slanted pieces reach further, so these pieces must be smaller.
  const float maxSide = isSlanted ? NavMeshFile::kTile / 1.5f : NavMeshFile::kTile;
  const auto count = [&](float length) { return std::max(int(std::ceil(length / maxSide - .01f)), 1); };
  const int columns = count(grown.x), rows = count(grown.z);
  const Vector3 piece(grown.x / float(columns), grown.y, grown.z / float(rows)), half = piece * .5f;
  for (int row = 0; row < rows; row++)
    for (int column = 0; column < columns; column++) {
      const Vector3 at = middle + alongX * (piece.x * float(column) + half.x - grown.x * .5f) +
                         alongZ * (piece.z * float(row) + half.z - grown.z * .5f);
      dtObstacleRef hole = 0;
      if (isSlanted) {
        m_cache->addBoxObstacle(&at.x, &half.x, yaw, &hole);
      } else {
        const Vector3 reach = glm::abs(alongX) * half.x + glm::abs(alongZ) * half.z + kUp * half.y;
        const Vector3 low = at - reach, high = at + reach;
        m_cache->addBoxObstacle(&low.x, &high.x, &hole);
      }
      if (!hole) return logError("The navigation mesh has too many holes");
      holes.push_back(hole);
      CountRequest();
    }
}

void TiledNavMesh::Close(std::vector<uint32_t>& holes) {
  for (uint32_t hole : holes) {
    m_cache->removeObstacle(hole);
    CountRequest();
  }
  holes.clear();
}

void TiledNavMesh::CountRequest() {
  if (++m_pendingRequests == kMaxRequests) Finish();
}

void TiledNavMesh::Finish() {
  for (bool isCurrent = false; !isCurrent;)
    if (dtStatusFailed(m_cache->update(0, m_mesh.get(), &isCurrent))) break;
  m_pendingRequests = 0;
}

// ---- queries ----

// The library tests all polygons whose bounding boxes overlap the search box. A small search box is cheap, but the
// polygon that it finds may lie outside it, and then a nearer one may have been missed. In that case the search is
// repeated with a box of that distance.
dtPolyRef TiledNavMesh::FindNearest(const Vector3& point, float limit, int areaMask, Vector3& nearest) const {
  dtQueryFilter filter;
  filter.setIncludeFlags(uint16_t(areaMask));
  for (float reach = std::min(kNearBox, limit);;) {
    const Vector3 box(reach, std::max(reach, 4.f), reach);
    dtPolyRef polygon = 0;
    m_query->findNearestPoly(&point.x, &box.x, &filter, &polygon, &nearest.x);
    const float nearestDistance = polygon ? distance(point, nearest) : 0;
    if (polygon && (nearestDistance <= reach || reach >= limit)) return nearestDistance <= limit ? polygon : 0;
    if (reach >= limit) return 0;
    reach = std::min(polygon ? nearestDistance * 1.001f : reach * 4, limit);
  }
}

void TiledNavMesh::FindPath(dtPolyRef first, dtPolyRef last, const Vector3& start, Vector3 end,
                            std::vector<Vector3>& corners) const {
  corners.clear();
  const dtQueryFilter filter;
  dtPolyRef polygons[kMaxPolygons];
  int count = 0, cornerCount = 0;
  m_query->findPath(first, last, &start.x, &end.x, &filter, polygons, &count, kMaxPolygons);
  if (!count) return;
  if (polygons[count - 1] != last) {  // the end is unreachable, so the path leads to the nearest polygon
    const Vector3 wanted = end;
    m_query->closestPointOnPoly(polygons[count - 1], &wanted.x, &end.x, nullptr);
  }
  corners.resize(kMaxCorners);
  m_query->findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &cornerCount,
                            kMaxCorners);
  corners.resize(size_t(cornerCount));
}
