#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/Maths.h"

// Where one can walk before anything is built, as the content compiler finds it from the land: small square tiles of
// cells with their heights. Making the cells takes long, making the mesh from them does not.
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
  std::vector<std::string> layers;  // as the tile cache keeps them
  // The dry land itself: feet stand on it, not on the mesh, which only comes near it.
  std::vector<Vector3> landCorners;
  std::vector<uint32_t> landIndices;

  std::string Write() const;
  bool Read(const std::string& bytes);  // false for anything but a whole file
};
