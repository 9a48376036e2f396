#pragma once
#include <bitset>
#include <memory>

#include "engine/drawing/lighting/ShadowMap.h"
#include "engine/drawing/meshes/ModelPainter.h"
#include "engine/ground/LandFile.h"

// The land as it looks from above, painted once so that a frame only reads it: the colour of the ground, the shade of
// what stands there, worn earth round houses, and the sunlight that arrives.
//
// Where a thing came or went, that piece is painted anew at once. Another season, another place of the sun or many new
// things change all of it: then it is painted tile by tile, so that the game does not stop, those in sight first.
class BakedGround {
 public:
  // `shape` is the land's on the card.
  BakedGround(std::shared_ptr<const LandFile> land, Graphics::Id vertexArray);

  // Once a frame, before anybody reads it.
  void Update(Graphics& graphics);

 private:
  static constexpr int kTilesAcross = 8;

  void PaintNextTiles(Graphics& graphics);
  void MarkTiles(const GroundArea& area);
  void Paint(Graphics& graphics, const GroundArea& area);
  void PaintPatch(Graphics& graphics, const GroundArea& patch);
  void UpdateMap(Graphics& graphics, const GroundArea& area);
  GroundArea WithShadows(const GroundArea& area) const;
  static GroundArea AreaOf(size_t tile);

  std::shared_ptr<const LandFile> m_land;
  Graphics::Id m_vertexArray;
  GpuResource m_map, m_patch, m_toPatch, m_sheet;
  ShadowMap m_sun;
  std::bitset<kTilesAcross * kTilesAcross> m_stale;  // tiles that are still to be painted
  size_t m_turn = 0;                                 // counts round them

  // For what the ground was painted, or is being painted.
  int m_season = -1;
  Vector3 m_towardsSun{0};
};
