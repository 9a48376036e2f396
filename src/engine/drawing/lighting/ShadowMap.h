#pragma once
#include "engine/drawing/meshes/ModelRenderPass.h"

// A depth map of static geometry as seen from the sun. It can be redrawn in part where something changed.
class ShadowMap {
 public:
  explicit ShadowMap(int side);  // texels

  // Fits the projection to an area of the ground, using `texels` by `texels` of the texture. Invalidates the contents.
  void Aim(Vector3 towardsSun, const GroundArea& area, int texels);
  // Redraws the shadow casters, both models and passes, for `part` of the area.
  void Draw(ModelRenderPass& models, const GroundArea& part);

  const Matrix4& GetView() const { return m_view; }
  Graphics::Id GetTexture() const { return m_texture.Get(); }
  // The fraction of the texture in use: clip space -1..1 maps to texture coordinates from 0 to this value.
  float GetUsedFraction() const { return float(m_texels) / float(m_side); }
  float GetWidth() const { return m_width; }  // of the area in light space, world units

 private:
  int m_side, m_texels;
  Vector3 m_towardsSun = kUp;
  Matrix4 m_view{1};
  float m_width = 1;
  GpuResource m_texture, m_target;
};
