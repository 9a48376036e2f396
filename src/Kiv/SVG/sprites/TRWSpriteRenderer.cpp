/*
 * Fills in sprites before the renderer copies them: corners, texture rectangle and, where the
 * material is missing, a default.
 */
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"

#include <algorithm>

TRWSpriteRenderer::Sprite::Sprite(std::span<const Vector2> verts, std::span<const Vector2> texCoords,
                                  std::shared_ptr<Material> material)
    : m_material(std::move(material)) {
  SetVerts(verts);
  SetTextureUV(texCoords);
}

void TRWSpriteRenderer::Sprite::SetVerts(std::span<const Vector2> verts) {
  // Surplus values are ignored, and with fewer than four the remaining corners keep their old
  // positions.
  std::copy_n(verts.begin(), std::min(verts.size(), m_verts.size()), m_verts.begin());
}

void TRWSpriteRenderer::Sprite::SetTextureUV(std::span<const Vector2> texCoords) {
  std::copy_n(texCoords.begin(), std::min(texCoords.size(), m_texCoords.size()), m_texCoords.begin());
}

void TRWSpriteRenderer::SetDefaultMaterial(Sprite& sprite) const {
  // Changes the caller's sprite itself, so its next submission finds a material and skips this
  // step.
  sprite.SetMaterial(m_DefaultMaterial);
  sprite.SetColor({1, 0, .4f, 1});
}
