/*
 * Turns the island's terrain triangles into compressed Detour tile cache layers, one square tile
 * at a time. The Baker's constructor first copies the land that rises above the waterline into the
 * file and sets the tile grid. Bake then runs Recast on each tile with a border around it and
 * keeps the resulting layers in memory. Finish must come after the last tile, because it joins all
 * of them into one height grid to find the mainland before it packs anything. The finished file
 * then goes through NavMesh::Use and NavMesh::StoreTiles.
 */
#include "NavMeshBaker.h"

#include <algorithm>
#include <cmath>
#include <memory>
#include <recastnavigation/DetourTileCacheBuilder.h>
#include <recastnavigation/Recast.h>
#include <span>
#include <stdexcept>

#include "engine/navigation/NavLayerCompressor.h"
#include "engine/navigation/Navigation.h"

namespace {

constexpr float kSteepest = 40;      // degrees
constexpr float kWaterline = .05f;   // units; lower ground is not walkable
constexpr float kStreamEdge = .55f;  // of the ground map's stream channel; higher values are under water
constexpr float kLowest = -4, kHighest = 20;
// Adding .5 before the cut to int rounds to the nearest cell, so a quotient that comes out as
// 5.9999 gives 6 and not 5.
constexpr int kHeightCells = int(NavMeshFile::kHeight / NavMeshFile::kCellHeight + .5f);
constexpr int kClimbCells = int(NavMeshFile::kClimb / NavMeshFile::kCellHeight + .5f);
constexpr int kRadiusCells = int(NavMeshFile::kRadius / NavMeshFile::kCell + .5f);
// Erosion eats kRadiusCells inwards from closed or missing ground. Without the extra ring each
// tile would shrink at its own sides and leave gaps between neighbours. A radius of 2 cells gives
// a border of 5.
constexpr int kBorder = kRadiusCells + 3;  // cells around a tile that affect its edge

template <class T, void (*Free)(T*)>
struct Freeing {
  void operator()(T* thing) const { Free(thing); }
};
// What an rcAlloc function returns must go back through its matching rcFree function, also when
// check throws halfway through a tile.
template <class T, void (*Free)(T*)>
using Owned = std::unique_ptr<T, Freeing<T, Free>>;

// An exception here ends the whole bake, so no file with missing tiles is returned.
void check(bool good) {
  if (!good) throw std::runtime_error("the walking layers ran out of memory");
}

class Baker {
 public:
  Baker(const Island& island, const GroundMap& map, const std::vector<RoundObstacle>& obstacles, NavMeshFile& file)
      : m_map(map), m_obstacles(obstacles), m_file(file) {
    // Corners are not shared between triangles: each is stored anew, so index i always refers to
    // corner i. FindTriangles relies on this. A triangle is dropped only if all three corners are
    // under the waterline; CloseWater deals with the wet part of the others.
    for (const TerrainTriangle& triangle : island.GetTriangles()) {
      const auto& [a, b, c] = triangle.corners;
      if (std::max({a.y, b.y, c.y}) < kWaterline) continue;
      for (const Vector3& corner : triangle.corners) {
        m_file.landIndices.push_back(uint32_t(m_file.landCorners.size()));
        m_file.landCorners.push_back(corner);
      }
    }
    // Heights in cells count from kLowest in every tile, which makes them comparable across tile
    // sides.
    m_file.corner = {LandFile::kCorner.x, kLowest, LandFile::kCorner.y};
    m_file.columns = m_file.rows = int(std::ceil(LandFile::kSide / NavMeshFile::kTile));
  }

  void Bake(int column, int row) {
    constexpr float pad = float(kBorder) * NavMeshFile::kCell;
    // FindTriangles and CloseWater read m_low and m_high, so these must be set first. They include
    // the border on all four sides.
    m_low = m_file.corner + Vector3(float(column) * NavMeshFile::kTile - pad, 0, float(row) * NavMeshFile::kTile - pad);
    m_high = m_low + Vector3(NavMeshFile::kTile + 2 * pad, kHighest - kLowest, NavMeshFile::kTile + 2 * pad);
    const std::vector<int> triangles = FindTriangles();
    // A tile without land gets no entry in m_tiles, and its cells stay kClosed in Finish.
    if (triangles.empty()) return;

    const Owned<rcHeightfield, rcFreeHeightField> field(rcAllocHeightfield());
    constexpr int side = NavMeshFile::kTileCells + 2 * kBorder;
    check(field && rcCreateHeightfield(&m_context, *field, side, side, &m_low.x, &m_high.x, NavMeshFile::kCell,
                                       NavMeshFile::kCellHeight));
    const float* corners = &m_file.landCorners[0].x;
    const int cornerCount = int(m_file.landCorners.size()), count = int(triangles.size() / 3);
    // Zero is RC_NULL_AREA. The next call changes it just for triangles less steep than kSteepest;
    // the others are still rasterised, but as closed ground.
    std::vector<unsigned char> areas(size_t(count), 0);
    rcMarkWalkableTriangles(&m_context, kSteepest, corners, cornerCount, triangles.data(), count, areas.data());
    check(rcRasterizeTriangles(&m_context, corners, cornerCount, triangles.data(), areas.data(), count, *field,
                               kClimbCells));
    // The first filter opens low steps that can be climbed from walkable ground, the second closes
    // spans beside a drop deeper than the climb. In this order the ledge test also covers the
    // steps just opened.
    rcFilterLowHangingWalkableObstacles(&m_context, kClimbCells, *field);
    rcFilterLedgeSpans(&m_context, kHeightCells, kClimbCells, *field);

    const Owned<rcCompactHeightfield, rcFreeCompactHeightfield> open(rcAllocCompactHeightfield());
    check(open && rcBuildCompactHeightfield(&m_context, kHeightCells, kClimbCells, *field, *open));
    // Water and obstacles are closed before the erosion, so that it keeps the walker's radius away
    // from them as well.
    CloseWater(*open);
    for (const RoundObstacle& obstacle : m_obstacles) {
      // The cylinder starts one kUp under the foot and is 3 high, so it still meets the ground
      // where that slopes around the obstacle.
      const Vector3 foot = obstacle.foot - kUp;
      rcMarkCylinderArea(&m_context, &foot.x, obstacle.radius, 3, RC_NULL_AREA, *open);
    }
    check(rcErodeWalkableArea(&m_context, kRadiusCells, *open));
    Owned<rcHeightfieldLayerSet, rcFreeHeightfieldLayerSet> layers(rcAllocHeightfieldLayerSet());
    // Recast cuts the border off again here, so the layers of neighbouring tiles meet without
    // overlapping.
    check(layers && rcBuildHeightfieldLayers(&m_context, *open, kBorder, kHeightCells, *layers));
    m_tiles.push_back({column, row, std::move(layers)});
  }

  // Closes all ground that nobody can reach from the largest area, such as ledges in the river. Otherwise villagers
  // would be sent there when it is the nearest ground to their work. Then adds all tiles to the file.
  void Finish() {
    const int side = m_file.columns * NavMeshFile::kTileCells;
    std::vector<int> heights(size_t(side * m_file.rows * NavMeshFile::kTileCells), kClosed);
    ForEachCell([&](size_t cell, const rcHeightfieldLayer& layer, int i) {
      // A layer stores heights relative to its own hmin. Closed cells are skipped, so that a layer
      // with a hole does not wipe out the height another layer has for the same cell.
      if (layer.areas[i] != RC_NULL_AREA) heights[cell] = layer.hmin + layer.heights[i];
    });
    const std::vector<bool> isMainland = FindLargestArea(heights, side);
    ForEachCell([&](size_t cell, const rcHeightfieldLayer& layer, int i) {
      // The layer is const, but its areas are reached through a pointer and can be changed. This
      // edits the very data that AddLayer packs below.
      if (!isMainland[cell]) layer.areas[i] = RC_NULL_AREA;
    });
    for (const Tile& tile : m_tiles)
      for (int i = 0; i < tile.layers->nlayers; i++) AddLayer(tile.column, tile.row, i, tile.layers->layers[i]);
  }

 private:
  static constexpr int kClosed = -1;
  struct Tile {
    int column, row;
    Owned<rcHeightfieldLayerSet, rcFreeHeightfieldLayerSet> layers;
  };

  // Calls `visit` with the index of each cell on the island, its layer and its index there.
  template <class Visit>
  void ForEachCell(const Visit& visit) const {
    const int side = m_file.columns * NavMeshFile::kTileCells;
    for (const Tile& tile : m_tiles)
      for (const rcHeightfieldLayer& layer : std::span(tile.layers->layers, size_t(tile.layers->nlayers)))
        for (int z = 0; z < layer.height; z++)
          for (int x = 0; x < layer.width; x++) {
            const int row = tile.row * NavMeshFile::kTileCells + z, column = tile.column * NavMeshFile::kTileCells + x;
            visit(size_t(row * side + column), layer, z * layer.width + x);
          }
  }

  // Takes the heights of all cells. Returns which of them belong to the largest connected area.
  static std::vector<bool> FindLargestArea(const std::vector<int>& heights, int side) {
    std::vector<bool> isSeen(heights.size()), isLargest(heights.size());
    std::vector<size_t> largest, area;
    for (size_t first = 0; first < heights.size(); first++) {
      if (isSeen[first] || heights[first] == kClosed) continue;
      area = {first};
      isSeen[first] = true;
      for (size_t at = 0; at < area.size(); at++)
        for (const int step : {-side, -1, 1, side}) {
          // A negative step wraps around in size_t and gives the right sum. Above the first row it
          // turns into a huge number, which the size test rejects: with a side of 10, cell 3 and
          // step -10 do so.
          const size_t next = area[at] + size_t(step);
          if (next >= heights.size() || isSeen[next] || heights[next] == kClosed) continue;
          // Neighbours further apart in height than one climb are not connected, even though both
          // are walkable.
          if (std::abs(heights[next] - heights[area[at]]) > kClimbCells) continue;
          isSeen[next] = true;
          area.push_back(next);
        }
      if (area.size() > largest.size()) largest.swap(area);
    }
    for (const size_t cell : largest) isLargest[cell] = true;
    return isLargest;
  }

  // Compares bounding boxes from above, so a triangle may be listed that merely comes near the
  // tile. One that spans several tiles is listed for each of them.
  std::vector<int> FindTriangles() const {
    std::vector<int> near;
    for (size_t i = 0; i < m_file.landIndices.size(); i += 3) {
      const Vector3* corner = &m_file.landCorners[i];
      const Vector3 low = glm::min(corner[0], glm::min(corner[1], corner[2])),
                    high = glm::max(corner[0], glm::max(corner[1], corner[2]));
      if (low.x > m_high.x || high.x < m_low.x || low.z > m_high.z || high.z < m_low.z) continue;
      // They are clockwise from above, which Recast treats as facing up.
      near.insert(near.end(), {int(i), int(i + 1), int(i + 2)});
    }
    return near;
  }

  // Nobody wades through the sea, the streams or the ponds.
  void CloseWater(rcCompactHeightfield& open) const {
    for (int row = 0; row < open.height; row++)
      for (int column = 0; column < open.width; column++) {
        // Half a cell is added to sample the stream at the cell's middle. The columns include the
        // border, as m_low does.
        const float x = m_low.x + (float(column) + .5f) * NavMeshFile::kCell;
        const float z = m_low.z + (float(row) + .5f) * NavMeshFile::kCell;
        const bool isStream = m_map.At(GroundMap::eStream, x, z) > kStreamEdge;
        const rcCompactCell& cell = open.cells[row * open.width + column];
        // A cell may hold several spans above each other, or none. A stream closes all of them,
        // the waterline just those whose floor lies below it.
        for (uint32_t i = cell.index, end = i + cell.count; i < end; i++)
          if (isStream || kLowest + float(open.spans[i].y) * NavMeshFile::kCellHeight < kWaterline)
            open.areas[i] = RC_NULL_AREA;
      }
  }

  void AddLayer(int column, int row, int number, const rcHeightfieldLayer& layer) {
    dtTileCacheLayerHeader header{};
    // Detour refuses a layer whose magic or version differs from its own.
    header.magic = DT_TILECACHE_MAGIC, header.version = DT_TILECACHE_VERSION;
    header.tx = column, header.ty = row, header.tlayer = number;
    std::copy(layer.bmin, layer.bmin + 3, header.bmin);
    std::copy(layer.bmax, layer.bmax + 3, header.bmax);
    // The header keeps these as single bytes, so a tile may not be more than 255 cells wide.
    header.width = uint8_t(layer.width), header.height = uint8_t(layer.height);
    header.minx = uint8_t(layer.minx), header.maxx = uint8_t(layer.maxx);
    header.miny = uint8_t(layer.miny), header.maxy = uint8_t(layer.maxy);
    header.hmin = uint16_t(layer.hmin), header.hmax = uint16_t(layer.hmax);
    NavLayerCompressor packing;
    unsigned char* data = nullptr;
    int size = 0;
    check(dtStatusSucceed(
        dtBuildTileCacheLayer(&packing, &header, layer.heights, layer.areas, layer.cons, &data, &size)));
    m_file.layers.emplace_back(reinterpret_cast<char*>(data), size_t(size));
    // Detour allocated the buffer with its own allocator, so it has to be released with dtFree.
    dtFree(data);
  }

  const GroundMap& m_map;
  const std::vector<RoundObstacle>& m_obstacles;
  NavMeshFile& m_file;
  // Held until Finish, since a tile alone cannot tell whether its ground is joined to the
  // mainland.
  std::vector<Tile> m_tiles;
  // False turns off Recast's logging and timers.
  rcContext m_context{false};
  Vector3 m_low{0}, m_high{0};  // of the tile and its border
};

}  // namespace

NavMeshFile bakeNavMesh(const Island& island, const GroundMap& map, const std::vector<RoundObstacle>& obstacles) {
  NavMeshFile file;
  // The constructor fills in the rows and columns that the loops below read from the file.
  Baker baker(island, map, obstacles, file);
  for (int row = 0; row < file.rows; row++)
    for (int column = 0; column < file.columns; column++) baker.Bake(column, row);
  baker.Finish();
  check(NavMesh::Use(file));
  NavMesh::StoreTiles(file);
  return file;
}
