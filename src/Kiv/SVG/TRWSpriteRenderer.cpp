/*
 * Gives a sprite the plain material, created once and then shared.
 */
#include "Kiv/SVG/TRWSpriteRenderer.h"

void TRWSpriteRenderer::GiveMaterial(Sprite& sprite) {
  static const auto s_plain = Material::Create("Custom/SpriteShader");
  sprite.m_material = s_plain;
  sprite.m_color = Colour{1, 0, .4f, 1};
}
