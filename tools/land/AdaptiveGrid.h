#pragma once
#include <vector>

#include "TerrainShape.h"
#include "engine/ground/LandFile.h"

// Decides how finely each part of the terrain is triangulated.
//
// The terrain is a square that is split into right triangles, and these again and again at the middle of their longest
// edge. Each grid point is the middle of one such edge, which two triangles share. A point is used only together with
// the corners opposite that edge, so the mesh has no T-junctions.
class AdaptiveGrid {
 public:
  static constexpr int kSide = int(LandFile::kSide);  // units; there is a grid point at every whole coordinate

  explicit AdaptiveGrid(const TerrainShape& land);
  bool IsUsed(int column, int row) const { return m_used[Index(column, row)]; }

 private:
  static constexpr int kPoints = kSide + 1;  // per side
  // The offset from a point to one end of the edge that it splits.
  struct Step {
    int columns, rows;
    float Length() const;  // of the whole edge
  };
  static size_t Index(int column, int row) { return size_t(row * kPoints + column); }
  static Step Halved(int column, int row);

  void Use(int column, int row);
  bool IsNeeded(int column, int row) const;
  bool LeavesGround(const TerrainSample& middle, const TerrainSample& from, const TerrainSample& to,
                    float length) const;
  bool IsTooLongAtCliff(const TerrainSample& middle, float length) const;
  bool Bends(const TerrainSample& middle, const TerrainSample& from, const TerrainSample& to, float length) const;

  const TerrainShape& m_land;
  std::vector<TerrainSample> m_samples;
  std::vector<bool> m_used;
};
