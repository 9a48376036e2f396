#pragma once
#include <vector>

#include "Landform.h"
#include "engine/ground/LandFile.h"

// Where the sheet of land is fine and where it is coarse.
//
// The square is halved into right-angled triangles, and these again and again, always in the middle of the long side. A
// lattice point is such a middle for two triangles; it may only be used if the corners opposite the long side are
// there, and that keeps the sheet free of gaps.
class Lattice {
 public:
  static constexpr int kSide = int(LandFile::kSide);  // units; a lattice point stands on every whole one

  explicit Lattice(const Landform& land);
  bool IsUsed(int column, int row) const { return m_used[Index(column, row)]; }

 private:
  static constexpr int kPoints = kSide + 1;  // a side
  // From a point to one end of the long side that it halves.
  struct Step {
    int columns, rows;
    float Length() const;  // of the whole side
  };
  static size_t Index(int column, int row) { return size_t(row * kPoints + column); }
  static Step Halved(int column, int row);

  void Use(int column, int row);
  bool IsNeeded(int column, int row) const;
  bool LeavesGround(const Spot& middle, const Spot& from, const Spot& to, float length) const;
  bool MeetsFace(const Spot& middle, float length) const;
  bool Bends(const Spot& middle, const Spot& from, const Spot& to, float length) const;

  const Landform& m_land;
  std::vector<Spot> m_spots;
  std::vector<bool> m_used;
};
