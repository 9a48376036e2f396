#pragma once
#include <bitset>
#include <memory>

#include "engine/drawing/lighting/ShadowMap.h"
#include "engine/drawing/meshes/ModelRenderPass.h"
#include "engine/ground/LandFile.h"

// A top-down texture of the terrain with baked lighting: ground colour, ambient occlusion, worn earth around buildings
// and direct sunlight with shadows.
//
// The area around an added or removed model is baked again at once. A change of season or sun direction, or many
// changes together, invalidate the whole texture; it is then baked one tile a frame, visible tiles first, to avoid a
// hitch.
class BakedGround {
 public:
  // `vertexArray` is the terrain mesh.
  BakedGround(std::shared_ptr<const LandFile> land, Graphics::Id vertexArray);

  // Call once per frame, before anything samples the texture.
  void Update(Graphics& graphics);

 private:
  static constexpr int kTilesAcross = 8;

  void BakeNextTiles(Graphics& graphics);
  void MarkTiles(const GroundArea& area);
  void Bake(Graphics& graphics, const GroundArea& area);
  void BakePatch(Graphics& graphics, const GroundArea& patch);
  void UpdateMap(Graphics& graphics, const GroundArea& area);
  GroundArea WithShadows(const GroundArea& area) const;
  static GroundArea AreaOf(size_t tile);

  std::shared_ptr<const LandFile> m_land;
  Graphics::Id m_vertexArray;
  GpuResource m_map, m_patch, m_toPatch, m_texture;
  ShadowMap m_sun;
  std::bitset<kTilesAcross * kTilesAcross> m_stale;  // tiles waiting to be baked
  size_t m_turn = 0;                                 // round-robin cursor

  // The inputs of the current bake.
  int m_season = -1;
  Vector3 m_towardsSun{0};
};
