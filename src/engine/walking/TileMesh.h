#pragma once
#include <cstdint>
#include <memory>
#include <recastnavigation/DetourNavMesh.h>
#include <recastnavigation/DetourNavMeshQuery.h>
#include <recastnavigation/DetourTileCache.h>
#include <string>
#include <vector>

#include "engine/base/Maths.h"
#include "engine/walking/PackedLayers.h"
#include "engine/walking/WalkFile.h"

// The polygons that one can walk on, in small square tiles, and the holes that buildings leave in them. A tile is made
// anew from its cells whenever a hole in it comes or goes.
class TileMesh {
 public:
  // False for a file that makes no mesh. Without tiles in it, they are made from the cells here and now.
  bool Make(WalkFile file);
  void KeepTiles(WalkFile& file) const;

  // ---- holes: tiles are current again after Finish ----
  // A box in the space of an object, grown by a walker's radius. Adds the numbers of what was carved.
  void Carve(const Matrix4& toWorld, Vector3 centre, Vector3 size, std::vector<uint32_t>& holes);
  void Close(std::vector<uint32_t>& holes);
  void Finish();

  // ---- questions ----
  // The polygon nearest to a point and the nearest place on it; 0 when there is none within the distance.
  dtPolyRef FindNearest(const Vector3& point, float distance, int areaMask, Vector3& nearest) const;
  // Corners of the way from place to place, each on its polygon; from nowhere and to nowhere there is none.
  void FindWay(dtPolyRef first, dtPolyRef last, const Vector3& start, Vector3 end, std::vector<Vector3>& corners) const;

 private:
  // Memory for making one tile; the cache begins anew before each.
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
    void operator()(T* thing) const { Free(thing); }
  };

  bool Open(const WalkFile& file);
  bool AddTiles(const std::vector<uint32_t>& sizes);
  void CountRequest();

  PackedLayers m_packing;
  TileMemory m_memory;
  MarkAsWalkable m_mark;
  // Cache and mesh use them where they are.
  std::vector<std::string> m_layers;
  std::string m_tiles;
  std::unique_ptr<dtTileCache, Freeing<dtTileCache, dtFreeTileCache>> m_cache{dtAllocTileCache()};
  std::unique_ptr<dtNavMesh, Freeing<dtNavMesh, dtFreeNavMesh>> m_mesh{dtAllocNavMesh()};
  std::unique_ptr<dtNavMeshQuery, Freeing<dtNavMeshQuery, dtFreeNavMeshQuery>> m_query{dtAllocNavMeshQuery()};
  int m_waiting = 0;  // requests that no tile has heard of yet
};
