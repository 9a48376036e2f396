#pragma once
#include <array>
#include <bitset>
#include <memory>

#include "engine/drawing/ModelPainter.h"
#include "engine/drawing/SunMap.h"
#include "engine/ground/LandFile.h"

// The land as it looks from above, painted once so that a frame only reads it: the colour of the ground, the shade of
// what stands there, worn earth round houses, and the sunlight that arrives.
//
// Where a thing came or went, that piece is painted anew at once. Another season, another place of the sun or many new
// things change all of it: then a second sheet is painted tile by tile, so that the game does not stop, and takes the
// place of the first when it is ready.
class GroundSheet {
 public:
  // `shape` is the land's on the card.
  GroundSheet(std::shared_ptr<const LandFile> land, Graphics::Id shape);

  // Once a frame, before anybody reads it.
  void Update(Graphics& graphics);

 private:
  static constexpr int kTilesAcross = 8;

  void PaintEverything(Graphics& graphics);
  void PaintNextTiles(Graphics& graphics);
  void MarkTiles(const GroundArea& area);
  void Paint(Graphics& graphics, const GroundArea& area, Graphics::Id sheet);
  void PaintPatch(Graphics& graphics, const GroundArea& patch, Graphics::Id sheet);
  void UpdateMap(Graphics& graphics, const GroundArea& area);
  GroundArea WithShadows(const GroundArea& area) const;
  void Show(size_t sheet);

  std::shared_ptr<const LandFile> m_land;
  Graphics::Id m_shape;
  GraphicsThing m_map, m_patch, m_toPatch;
  std::array<GraphicsThing, 2> m_sheets;
  size_t m_shown = 0;
  SunMap m_sun;
  std::bitset<kTilesAcross * kTilesAcross> m_stale;  // tiles of the second sheet that are still to be painted

  // For what the ground was painted, or is being painted.
  int m_season = -1;
  Vector3 m_towardsSun{0};
};
