#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// Where one can walk before anything is built, as the content compiler finds it from the land: small square tiles of
// cells with their heights, and the mesh that follows from them. Making the cells takes long; a tile of the mesh is
// quickly made anew when something is built on it.
class WalkFile {
 public:
  // With these sizes walkers pass every gap that is half a unit wide, and a new building costs a tenth of a
  // millisecond. Larger cells close gaps; larger tiles make every change dear.
  static constexpr float kCell = .1f, kCellHeight = .1f;
  static constexpr int kTileCells = 32;
  static constexpr float kTile = kCell * kTileCells;
  // Of a walker.
  static constexpr float kRadius = .1f, kHeight = 2, kClimb = .4f;

  Vector3 corner{0};  // the lowest one
  int columns = 0, rows = 0;
  std::vector<std::string> layers;  // of cells, as the tile cache keeps them
  // The mesh, tile after tile, each filled up to whole eights of bytes.
  std::string tiles;
  std::vector<uint32_t> tileSizes;
  // The dry land itself: feet stand on it, not on the mesh, which only comes near it.
  std::vector<Vector3> landCorners;
  std::vector<uint32_t> landIndices;

  std::string Write() const;
  // False for anything but a whole file. What it holds is trusted by those who walk: a sum over all bytes guards it.
  bool Read(const std::string& bytes);
};
