#include "engine/navigation/TiledNavMesh.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <recastnavigation/DetourNavMeshBuilder.h>

#include "engine/base/Log.h"
#include "engine/navigation/Navigation.h"

constexpr int kMaxSearched = 16384;  // polygons that a path search may visit; the island has 12000 in a late village
constexpr int kMaxPolygons = 1024, kMaxCorners = 256;
constexpr float kNearBox = .5f;  // half the side of the first box that is searched

// Fences, bushes and small decorations are up to this wide. Villagers cross them rather than houses.
constexpr float kWidestNarrow = 1.1f;
// Areas of polygons.
constexpr uint8_t kGroundArea = 0, kNarrowArea = 1, kWideArea = 2;
// A polygon's flags begin with its area mask. The other bits hold the number of its region, or 0 until that is needed.
constexpr int kRegionShift = 2, kMaxRegions = 0xffff >> kRegionShift;
// The cost of walking through an obstacle, relative to open ground. With a much higher cost for narrow ones, small
// differences between the polygons of a fence would lead to long detours along it. Wide ones cost more than any detour.
constexpr float kNarrowCost = 10, kWideCost = 1000;

static constexpr bool isObstacle(uint8_t area) { return area == kNarrowArea || area == kWideArea; }
static constexpr size_t roundUpToEight(size_t size) { return (size + 7) & ~size_t(7); }

void* TiledNavMesh::TileMemory::alloc(size_t size) {
  const size_t at = m_used;
  m_used += (size + 15) & ~size_t(15);
  return m_used <= kSize ? m_bytes.get() + at : nullptr;
}

// ---- making ----

bool TiledNavMesh::Make(NavMeshFile file) {
  m_layers = std::move(file.layers);
  m_tiles = std::move(file.tiles);
  dtNavMeshParams polygons{};
  std::copy(&file.corner.x, &file.corner.x + 3, polygons.orig);
  polygons.tileWidth = polygons.tileHeight = NavMeshFile::kTile;
  // A polygon reference has 22 bits for the tile's and the polygon's index together.
  const int bits = std::min(14, int(std::bit_width(std::max(m_layers.size(), size_t(1)) - 1)));
  polygons.maxTiles = 1 << bits;
  polygons.maxPolys = 1 << (22 - bits);
  if (dtStatusFailed(m_mesh->init(&polygons)) || dtStatusFailed(m_query->init(m_mesh.get(), kMaxSearched)))
    return false;
  if (!m_tiles.empty()) return AddTiles(file.tileSizes);
  return std::ranges::all_of(m_layers, [this](std::string& layer) { return BuildTile(layer); });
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

// ---- tiles ----

// The cells of a layer begin with this header.
const dtTileCacheLayerHeader& TiledNavMesh::HeaderOf(const std::string& layer) {
  return *reinterpret_cast<const dtTileCacheLayerHeader*>(layer.data());
}

bool TiledNavMesh::BuildTile(std::string& layer) {
  constexpr int kClimbCells = int(NavMeshFile::kClimb / NavMeshFile::kCellHeight + .5f);
  constexpr float kMaxError = .5f;  // of a polygon's edge, in cells
  m_memory.reset();
  dtTileCacheLayer* cells = nullptr;
  if (dtStatusFailed(dtDecompressTileCacheLayer(&m_memory, &m_compressor, reinterpret_cast<uint8_t*>(layer.data()),
                                                int(layer.size()), &cells)))
    return false;
  MarkObstacles(*cells);
  dtTileCacheContourSet* contours = dtAllocTileCacheContourSet(&m_memory);
  dtTileCachePolyMesh* polygons = dtAllocTileCachePolyMesh(&m_memory);
  if (!contours || !polygons || dtStatusFailed(dtBuildTileCacheRegions(&m_memory, *cells, kClimbCells)) ||
      dtStatusFailed(dtBuildTileCacheContours(&m_memory, *cells, kClimbCells, kMaxError, *contours)))
    return false;
  // The library links an edge only to the first four polygons that it meets in the next tile. The ground comes first,
  // so that the polygons of a fence never cut off the way round it.
  std::stable_partition(contours->conts, contours->conts + contours->nconts,
                        [](const dtTileCacheContour& contour) { return !isObstacle(contour.area); });
  return dtStatusSucceed(dtBuildTileCachePolyMesh(&m_memory, *contours, *polygons)) &&
         ReplaceTile(HeaderOf(layer), *polygons);
}

bool TiledNavMesh::ReplaceTile(const dtTileCacheLayerHeader& header, const dtTileCachePolyMesh& polygons) {
  m_mesh->removeTile(m_mesh->getTileRefAt(header.tx, header.ty, header.tlayer), nullptr, nullptr);
  if (!polygons.npolys) return true;
  for (int i = 0; i < polygons.npolys; i++) {
    polygons.flags[i] = isObstacle(polygons.areas[i]) ? NavMesh::kObstacles : NavMesh::kWalkable;
    if (!isObstacle(polygons.areas[i])) polygons.areas[i] = kGroundArea;
  }
  dtNavMeshCreateParams tile{};
  tile.verts = polygons.verts;
  tile.vertCount = polygons.nverts;
  tile.polys = polygons.polys;
  tile.polyAreas = polygons.areas;
  tile.polyFlags = polygons.flags;
  tile.polyCount = polygons.npolys;
  tile.nvp = DT_VERTS_PER_POLYGON;
  tile.walkableHeight = NavMeshFile::kHeight;
  tile.walkableRadius = NavMeshFile::kRadius;
  tile.walkableClimb = NavMeshFile::kClimb;
  tile.tileX = header.tx;
  tile.tileY = header.ty;
  tile.tileLayer = header.tlayer;
  tile.cs = NavMeshFile::kCell;
  tile.ch = NavMeshFile::kCellHeight;
  std::copy(header.bmin, header.bmin + 3, tile.bmin);
  std::copy(header.bmax, header.bmax + 3, tile.bmax);
  uint8_t* data = nullptr;
  int size = 0;
  if (!dtCreateNavMeshData(&tile, &data, &size)) return false;
  if (dtStatusSucceed(m_mesh->addTile(data, size, DT_TILE_FREE_DATA, 0, nullptr))) return true;
  dtFree(data);
  return false;
}

// ---- obstacles ----

bool TiledNavMesh::Obstacle::IsOn(const dtTileCacheLayerHeader& tile) const {
  return low.x <= tile.bmax[0] && high.x >= tile.bmin[0] && low.z <= tile.bmax[2] && high.z >= tile.bmin[2];
}

uint32_t TiledNavMesh::AddObstacle(const Matrix4& toWorld, Vector3 centre, Vector3 size) {
  const Vector3 right(toWorld[0]), up(toWorld[1]), ahead(toWorld[2]);
  const Vector3 margin(NavMeshFile::kRadius, NavMeshFile::kClimb, NavMeshFile::kRadius);
  Obstacle obstacle;
  obstacle.id = ++m_lastId;
  obstacle.middle = transformPoint(toWorld, centre);
  obstacle.half = glm::abs(size * Vector3(glm::length(right), glm::length(up), glm::length(ahead))) * .5f + margin;
  const Vector3 reach = glm::abs(normalised(right)) * obstacle.half.x + glm::abs(normalised(ahead)) * obstacle.half.z +
                        kUp * obstacle.half.y;
  obstacle.low = obstacle.middle - reach;
  obstacle.high = obstacle.middle + reach;
  const float yaw = std::atan2(ahead.x, ahead.z), quarters = yaw / (kPi / 2);
  obstacle.isNarrow = 2 * std::min(obstacle.half.x - margin.x, obstacle.half.z - margin.z) <= kWidestNarrow;
  obstacle.yaw = std::abs(quarters - std::round(quarters)) > .001f ? yaw : 0;
  MarkOutdated(obstacle);
  m_obstacles.push_back(obstacle);
  return obstacle.id;
}

void TiledNavMesh::RemoveObstacle(uint32_t id) {
  const auto obstacle = std::ranges::lower_bound(m_obstacles, id, {}, &Obstacle::id);
  if (obstacle == m_obstacles.end() || obstacle->id != id) return;
  MarkOutdated(*obstacle);
  m_obstacles.erase(obstacle);
}

void TiledNavMesh::MarkOutdated(const Obstacle& obstacle) {
  const auto positionOf = [](const std::string& layer) {
    return std::pair(HeaderOf(layer).ty, HeaderOf(layer).tx);  // the layers are sorted by it
  };
  // One cell more on each side, because rounding can put the edge of an obstacle into the next tile.
  const Vector3 low = obstacle.low - NavMeshFile::kCell, high = obstacle.high + NavMeshFile::kCell;
  int column, lastColumn, row, lastRow;
  m_mesh->calcTileLoc(&low.x, &column, &row);
  m_mesh->calcTileLoc(&high.x, &lastColumn, &lastRow);
  for (; row <= lastRow; row++) {
    auto layer = std::ranges::lower_bound(m_layers, std::pair(row, column), {}, positionOf);
    for (; layer != m_layers.end() && positionOf(*layer) <= std::pair(row, lastColumn); layer++) {
      const size_t index = size_t(layer - m_layers.begin());
      if (obstacle.IsOn(HeaderOf(*layer)) && !std::ranges::count(m_outdated, index)) m_outdated.push_back(index);
    }
  }
}

void TiledNavMesh::Finish() {
  for (const size_t layer : m_outdated)
    if (!BuildTile(m_layers[layer])) logError("A tile of the navigation mesh cannot be built");
  m_outdated.clear();
  m_regions.clear();
}

bool TiledNavMesh::OpenWideObstacles() {
  if (m_canCrossWide) return false;
  m_canCrossWide = true;
  for (const Obstacle& obstacle : m_obstacles)
    if (!obstacle.isNarrow) MarkOutdated(obstacle);
  Finish();
  return true;
}

// Wide obstacles are marked last, so that no path leads through a house where a fence touches it.
void TiledNavMesh::MarkObstacles(dtTileCacheLayer& cells) const {
  const uint8_t wideArea = m_canCrossWide ? kWideArea : DT_TILECACHE_NULL_AREA;
  for (const bool isNarrow : {true, false})
    for (const Obstacle& obstacle : m_obstacles)
      if (obstacle.isNarrow == isNarrow && obstacle.IsOn(*cells.header))
        obstacle.Mark(cells, isNarrow ? kNarrowArea : wideArea);
}

void TiledNavMesh::Obstacle::Mark(dtTileCacheLayer& cells, uint8_t area) const {
  constexpr float kCell = NavMeshFile::kCell, kCellHeight = NavMeshFile::kCellHeight;
  const float* corner = cells.header->bmin;
  if (yaw == 0) {
    dtMarkBoxArea(cells, corner, kCell, kCellHeight, &low.x, &high.x, area);
  } else {
    const float cosine = std::cos(yaw / 2), sine = std::sin(-yaw / 2);
    const float rotation[2] = {cosine * sine, cosine * cosine - .5f};  // as the library expects it
    dtMarkBoxArea(cells, corner, kCell, kCellHeight, &middle.x, &half.x, rotation, area);
  }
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

int TiledNavMesh::RegionOf(dtPolyRef polygon) const {
  uint16_t flags = 0;
  m_mesh->getPolyFlags(polygon, &flags);
  return m_regions[flags >> kRegionShift];
}

void TiledNavMesh::FindRegions() const {
  const dtNavMesh& mesh = *m_mesh;
  const auto forEachPolygon = [&](const auto& visit) {
    for (int i = 0; i < mesh.getMaxTiles(); i++)
      if (const dtMeshTile& tile = *mesh.getTile(i); tile.header)
        for (int k = 0; k < tile.header->polyCount; k++) visit(tile, tile.polys[k]);
  };
  forEachPolygon([](const dtMeshTile&, dtPoly& polygon) { polygon.flags &= (1 << kRegionShift) - 1; });

  m_regions = {0};
  int region = 0;
  std::vector<std::pair<const dtMeshTile*, const dtPoly*>> reached;
  const auto rootOf = [this](int number) {
    while (m_regions[number] != number) number = m_regions[number];
    return number;
  };
  const auto reach = [&](const dtMeshTile& tile, dtPoly& polygon) {
    if (polygon.flags & NavMesh::kObstacles) return;
    if (const int other = polygon.flags >> kRegionShift) {
      // The library leaves out some links between tiles in one direction, so this region can begin at another's edge.
      const auto [low, high] = std::minmax({rootOf(other), rootOf(region)});
      m_regions[high] = low;
      return;
    }
    polygon.flags |= uint16_t(region << kRegionShift);
    reached.emplace_back(&tile, &polygon);
  };
  forEachPolygon([&](const dtMeshTile& first, dtPoly& start) {
    if (start.flags != NavMesh::kWalkable) return;
    if (region < kMaxRegions) m_regions.push_back(++region);
    reach(first, start);
    while (!reached.empty()) {
      const auto [tile, polygon] = reached.back();
      reached.pop_back();
      for (uint32_t i = polygon->firstLink; i != DT_NULL_LINK; i = tile->links[i].next) {
        const dtPolyRef next = tile->links[i].ref;
        const dtMeshTile& nextTile = *mesh.getTile(int(mesh.decodePolyIdTile(next)));
        reach(nextTile, nextTile.polys[mesh.decodePolyIdPoly(next)]);
      }
    }
  });
  for (int& root : m_regions) root = rootOf(root);
}

int TiledNavMesh::FindPolygons(dtPolyRef first, dtPolyRef last, const Vector3& start, const Vector3& end,
                               bool crossesObstacles, std::span<dtPolyRef> polygons) const {
  dtQueryFilter filter;
  filter.setExcludeFlags(crossesObstacles ? 0 : NavMesh::kObstacles);
  filter.setAreaCost(kNarrowArea, kNarrowCost);
  filter.setAreaCost(kWideArea, kWideCost);
  int count = 0;
  m_query->findPath(first, last, &start.x, &end.x, &filter, polygons.data(), &count, int(polygons.size()));
  return count;
}

// The direct path may cross more obstacles than it has to, such as a fence that has a gate further on. So it only tells
// which regions to pass through. Within each region, the result leads round all obstacles.
int TiledNavMesh::FindCrossing(dtPolyRef first, dtPolyRef last, const Vector3& start, const Vector3& end,
                               std::span<dtPolyRef> polygons) const {
  dtPolyRef direct[kMaxPolygons];
  const int size = FindPolygons(first, last, start, end, true, direct);
  if (!size || direct[size - 1] != last) return 0;
  size_t count = 0;
  Vector3 from = start;
  for (int at = 0; at < size;) {
    const int region = RegionOf(direct[at]);  // 0 on an obstacle
    int lastHere = region ? size - 1 : at;
    while (RegionOf(direct[lastHere]) != region) lastHere--;
    Vector3 to = end;
    m_query->closestPointOnPoly(direct[lastHere], &end.x, &to.x, nullptr);
    const std::span<dtPolyRef> rest = polygons.subspan(count);
    const int steps = region && !rest.empty() ? FindPolygons(direct[at], direct[lastHere], from, to, false, rest) : 0;
    if (steps && rest[size_t(steps) - 1] == direct[lastHere]) {
      count += size_t(steps);
      at = lastHere + 1;
      from = to;
      continue;
    }
    do {
      if (count == polygons.size()) return 0;
      polygons[count++] = direct[at++];
    } while (at < size && RegionOf(direct[at]) == region);
  }
  return int(count);
}

bool TiledNavMesh::FindPath(dtPolyRef first, dtPolyRef last, const Vector3& start, Vector3 end, bool mayCrossObstacles,
                            std::vector<Vector3>& corners) const {
  corners.clear();
  if (mayCrossObstacles && m_regions.empty()) FindRegions();
  dtPolyRef polygons[kMaxPolygons];
  int count = 0, cornerCount = 0;
  if (!mayCrossObstacles || RegionOf(first) == RegionOf(last))
    count = FindPolygons(first, last, start, end, false, polygons);
  if (mayCrossObstacles && (!count || polygons[count - 1] != last)) {
    count = FindCrossing(first, last, start, end, polygons);
    if (!count) count = FindPolygons(first, last, start, end, false, polygons);
  }
  if (!count) return false;
  const bool isComplete = polygons[count - 1] == last;
  if (!isComplete) {  // the path leads to the nearest polygon
    const Vector3 wanted = end;
    m_query->closestPointOnPoly(polygons[count - 1], &wanted.x, &end.x, nullptr);
  }
  corners.resize(kMaxCorners);
  m_query->findStraightPath(&start.x, &end.x, polygons, count, &corners[0].x, nullptr, nullptr, &cornerCount,
                            kMaxCorners);
  corners.resize(size_t(cornerCount));
  return isComplete;
}
