#pragma once
#include <cstdint>
#include <memory>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCache.h>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/navigation/NavLayerCompressor.h"
#include "engine/navigation/NavMeshFile.h"

// The navigation mesh in small square tiles, with holes carved by buildings. A tile is rebuilt from its cells whenever
// a hole in it is added or removed.
class TiledNavMesh {
 public:
  // Returns false when the file gives no mesh. If it has no prebuilt tiles, they are built from its cells at once.
  bool Make(NavMeshFile file);
  void StoreTiles(NavMeshFile& file) const;

  // ---- holes: tiles are current again after Finish ----
  // Carves a box given in an object's space, expanded by the agent radius, and appends the ids of the holes.
  void Carve(const Matrix4& toWorld, Vector3 centre, Vector3 size, std::vector<uint32_t>& holes);
  void Close(std::vector<uint32_t>& holes);
  void Finish();

  // ---- queries ----
  // Finds the nearest polygon and the nearest point on it; returns 0 when there is none within the distance.
  dtPolyRef FindNearest(const Vector3& point, float distance, int areaMask, Vector3& nearest) const;
  // Finds the corners of a path between two points on the given polygons. There is no path if either polygon is 0.
  void FindPath(dtPolyRef first, dtPolyRef last, const Vector3& start, Vector3 end,
                std::vector<Vector3>& corners) const;

 private:
  // Scratch memory for building one tile; the tile cache resets it before each.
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
  struct MarkAsWalkable final : dtTileCacheMeshProcess {
    void process(dtNavMeshCreateParams* tile, uint8_t* areas, uint16_t* flags) override;
  };
  template <class T, void (*Free)(T*)>
  struct Freeing {
    void operator()(T* object) const { Free(object); }
  };

  bool Open(const NavMeshFile& file);
  bool AddTiles(const std::vector<uint32_t>& sizes);
  void CountRequest();

  NavLayerCompressor m_compressor;
  TileMemory m_memory;
  MarkAsWalkable m_walkable;
  // The tile cache and the mesh point into this data without copying it.
  std::vector<std::string> m_layers;
  std::string m_tiles;
  std::unique_ptr<dtTileCache, Freeing<dtTileCache, dtFreeTileCache>> m_cache{dtAllocTileCache()};
  std::unique_ptr<dtNavMesh, Freeing<dtNavMesh, dtFreeNavMesh>> m_mesh{dtAllocNavMesh()};
  std::unique_ptr<dtNavMeshQuery, Freeing<dtNavMeshQuery, dtFreeNavMeshQuery>> m_query{dtAllocNavMeshQuery()};
  int m_pendingRequests = 0;  // queued requests that have not been applied to any tile yet
};
