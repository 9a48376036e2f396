#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// The navigation data of the terrain without buildings, made by the content compiler: small square tiles of height
// cells, and the mesh built from them. Building the cells is slow, but a mesh tile is quick to rebuild when a building
// is placed on it.
class NavMeshFile {
 public:
  // With these sizes agents pass every gap that is half a unit wide, and a new building costs a tenth of a
  // millisecond. Larger cells close gaps; larger tiles make every change expensive.
  static constexpr float kCell = .1f, kCellHeight = .1f;
  static constexpr int kTileCells = 32;
  static constexpr float kTile = kCell * kTileCells;
  // The dimensions of an agent.
  static constexpr float kRadius = .1f, kHeight = 2, kClimb = .4f;

  Vector3 corner{0};  // the minimum corner
  int columns = 0, rows = 0;
  std::vector<std::string> layers;  // the cells of each tile, in the tile cache's format; sorted by row, then column
  // The mesh tiles in sequence, each padded to a multiple of eight bytes.
  std::string tiles;
  std::vector<uint32_t> tileSizes;
  // The triangles of the dry terrain. Agents take their height from these, since the mesh only approximates them.
  std::vector<Vector3> landCorners;
  std::vector<uint32_t> landIndices;

  std::string Write() const;
  // Returns false unless the file is complete. A checksum guards the contents, because pathfinding trusts them.
  bool Read(const std::string& bytes);
};
