/*
 * Draws a ring, or a part of one, as a row of four-cornered sprites between two radii. A new
 * texture refreshes the material and picture corners kept in one sprite, and Render reuses that
 * sprite for each segment, changing only its corners and colour.
 */
#include "Kiv/SVG/SVGDonut.h"

#include <cmath>

SVGDonut::SVGDonut(const SVGDonut& source) : SVGTexturedEntity(source), m_NumSprites(source.m_NumSprites) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  m_Sprite.m_texCoords = source.m_Sprite.m_texCoords;
}

void SVGDonut::OnTextureChanged() {
  m_Sprite.m_material = GetMaterial();
  m_Sprite.m_texCoords = GetPictureCorners();
}

void SVGDonut::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = RendererIfSeen();
  if (!renderer || m_FillPercent <= 0) return;
  const Matrix4& world = GetWorldMatrix();
  const auto onCircle = [&](int segment, float radius) {
    // The fill is a share of the full circle, starting at (0, -radius) and turning towards
    // positive x. Half a ring from 4 sprites gives steps of 45 degrees. Neighbours work out their
    // common edge from the same number, so no gap opens.
    const float angle = m_FillPercent * 2 * kPi * float(segment) / float(m_NumSprites);
    return ToScene(world, {std::sin(angle) * radius, -std::cos(angle) * radius});
  };
  for (int i = 0; i < m_NumSprites; i++) {
    m_Sprite.m_verts = {onCircle(i, m_InnerRadius), onCircle(i + 1, m_InnerRadius), onCircle(i, m_Radius),
                        onCircle(i + 1, m_Radius)};
    m_Sprite.m_color = GetRenderColour();
    renderer->SubmitSprite(m_Sprite);
  }
}
