#pragma once
#include "engine/drawing/meshes/ModelPainter.h"

// The shadow map: how far the sun's light gets. It is drawn when something still came, went or moved, and only there.
class ShadowMap {
 public:
  explicit ShadowMap(int side);  // texels

  // Turns it to a piece of the land, using the first `texels` of its side. What it showed is void.
  void Aim(Vector3 towardsSun, const GroundArea& area, int texels);
  // Draws all models and passes that throw shadows on the area, or the part of it that has changed.
  void Draw(ModelPainter& models, const GroundArea& part);

  const Matrix4& GetView() const { return m_view; }
  Graphics::Id GetTexture() const { return m_texture.Get(); }
  // Places in the texture: what the view tells as -1..1 lies at 0..this.
  float GetShare() const { return float(m_texels) / float(m_side); }
  float GetWidth() const { return m_width; }  // of the area as the sun sees it, units

 private:
  int m_side, m_texels;
  Vector3 m_towardsSun = kUp;
  Matrix4 m_view{1};
  float m_width = 1;
  GpuResource m_texture, m_target;
};
