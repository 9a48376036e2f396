#pragma once
#include <cstdint>
#include <memory>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCacheBuilder.h>
#include <span>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/navigation/NavLayerCompressor.h"
#include "engine/navigation/NavMeshFile.h"

// The navigation mesh in small square tiles. Narrow obstacles, such as fences, have polygons of their own, which a path
// may cross where no way leads round them. Wide ones leave holes until OpenWideObstacles. A tile is rebuilt from its
// cells whenever an obstacle on it is added or removed.
class TiledNavMesh {
 public:
  // Returns false when the file gives no mesh. If it has no prebuilt tiles, they are built from its cells at once.
  bool Make(NavMeshFile file);
  void StoreTiles(NavMeshFile& file) const;

  // ---- obstacles: tiles are current again after Finish ----
  // Adds a box given in an object's space, expanded by the agent radius. Returns its id, which is never 0.
  uint32_t AddObstacle(const Matrix4& toWorld, Vector3 centre, Vector3 size);
  void RemoveObstacle(uint32_t id);
  int CountOutdatedTiles() const { return int(m_outdated.size()); }
  void Finish();
  // From now on, paths can also cross wide obstacles. Call it only when a path needs that, because the additional
  // polygons nearly double the cost of every change. Returns false if it has been called before.
  bool OpenWideObstacles();

  // ---- queries ----
  // Finds the nearest polygon and the nearest point on it; returns 0 when there is none within the distance.
  dtPolyRef FindNearest(const Vector3& point, float limit, int areaMask, Vector3& nearest) const;
  // Finds the corners of a path between two points on the given polygons. Returns false when the end is unreachable;
  // the path then leads to the nearest point.
  bool FindPath(dtPolyRef first, dtPolyRef last, const Vector3& start, Vector3 end, bool mayCrossObstacles,
                std::vector<Vector3>& corners) const;

 private:
  // Scratch memory for building one tile, emptied before each.
  class TileMemory final : public dtTileCacheAlloc {
   public:
    void reset() override { m_used = 0; }
    void* alloc(size_t size) override;
    void free(void*) override {}

   private:
    static constexpr size_t kSize = 1 << 20;
    std::unique_ptr<uint8_t[]> m_bytes = std::make_unique<uint8_t[]>(kSize);
    size_t m_used = 0;
  };
  template <class T, void (*Free)(T*)>
  struct Freeing {
    void operator()(T* object) const { Free(object); }
  };
  struct Obstacle {
    uint32_t id;
    Vector3 middle, half;  // half its size along its own axes
    float yaw;             // in radians; 0 when its sides are parallel to the x and z axes
    bool isNarrow;         // crossed rather than wide ones
    Vector3 low, high;     // its bounds in world space

    bool IsOn(const dtTileCacheLayerHeader& tile) const;
    void Mark(dtTileCacheLayer& cells, uint8_t area) const;
  };

  // Numbers the regions of connected ground between obstacles. Without these numbers, each search for a way out of a
  // closed fence would visit the whole island.
  void FindRegions() const;
  // Returns 0 for obstacles.
  int RegionOf(dtPolyRef polygon) const;
  // These two write the polygons of a path and return their number.
  int FindPolygons(dtPolyRef first, dtPolyRef last, const Vector3& start, const Vector3& end, bool crossesObstacles,
                   std::span<dtPolyRef> polygons) const;
  int FindCrossing(dtPolyRef first, dtPolyRef last, const Vector3& start, const Vector3& end,
                   std::span<dtPolyRef> polygons) const;

  static const dtTileCacheLayerHeader& HeaderOf(const std::string& layer);
  void MarkOutdated(const Obstacle& obstacle);
  bool BuildTile(std::string& layer);
  void MarkObstacles(dtTileCacheLayer& cells) const;
  bool ReplaceTile(const dtTileCacheLayerHeader& header, const dtTileCachePolyMesh& polygons);
  bool AddTiles(const std::vector<uint32_t>& sizes);

  NavLayerCompressor m_compressor;
  TileMemory m_memory;
  std::vector<std::string> m_layers;  // the cells of the tiles
  std::string m_tiles;                // the mesh points into this data without copying it
  std::vector<Obstacle> m_obstacles;  // in the order of their ids
  uint32_t m_lastId = 0;
  bool m_canCrossWide = false;
  std::vector<size_t> m_outdated;  // indices of layers
  // The region of each number in the flags of polygons. Empty until it is needed for the current obstacles.
  mutable std::vector<int> m_regions;
  std::unique_ptr<dtNavMesh, Freeing<dtNavMesh, dtFreeNavMesh>> m_mesh{dtAllocNavMesh()};
  std::unique_ptr<dtNavMeshQuery, Freeing<dtNavMeshQuery, dtFreeNavMeshQuery>> m_query{dtAllocNavMeshQuery()};
};
