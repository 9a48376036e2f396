/*
 * Draws a textured rectangle as a grid of shards that move apart. Both constructors call Break,
 * which stores jittered grid corners between 0 and 1, so a copy gets a grid of its own. Render
 * scales those corners by the size, shifts each cell in proportion to m_ShatterDistance and
 * submits it as one sprite.
 */
#include "Kiv/SVG/SVGShatter.h"

#include "engine/base/Random.h"

SVGShatter::SVGShatter() : SVGTexturedEntity(SVGEntityType_Shatter) { Break(); }

SVGShatter::SVGShatter(const SVGShatter& source) : SVGTexturedEntity(source) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  Break();
}

// The outer edge stays straight.
void SVGShatter::Break() {
  const auto place = [](int i, int count) {
    constexpr float kJitter = .08f;
    // On the edge the integer division gives exactly 0 or 1.
    return i == 0 || i == count ? float(i / count) : float(i) / float(count) + Random::Range(-kJitter, kJitter);
  };
  for (int i = 0; i <= SHATTER_WIDTH; i++)
    for (int j = 0; j <= SHATTER_HEIGHT; j++)
      m_NormalisedVetices[size_t(i)][size_t(j)] = {place(i, SHATTER_WIDTH), place(j, SHATTER_HEIGHT)};
}

void SVGShatter::OnTextureChanged() { m_Sprite.m_material = GetMaterial(); }

void SVGShatter::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = m_TextureMapping ? RendererIfSeen() : nullptr;
  if (!renderer) return;
  const Matrix4& world = GetWorldMatrix();
  const auto [low, high] = GetPictureCorners();
  m_Sprite.m_color = GetRenderColour();
  for (size_t i = 0; i < SHATTER_WIDTH; i++) {
    for (size_t j = 0; j < SHATTER_HEIGHT; j++) {
      const Vector2 corner = m_NormalisedVetices[i][j];
      // Shards near the middle fly farthest.
      constexpr float kHalfDiagonal = .70710677f;
      const Vector2 out = corner - Vector2(.5f);
      // For out of length r the shift is r * (1.1 - r / .7071) distances: 0 at the centre, about
      // .21 at r = .39 and .07 at a corner.
      const Vector2 push = out * m_ShatterDistance * (1.1f - glm::length(out) / kHalfDiagonal);
      const auto at = [&](size_t x, size_t y) {
        return ToScene(world, GetAnchor() + GetSize() * m_NormalisedVetices[x][y] + push);
      };
      m_Sprite.m_verts = {at(i, j), at(i + 1, j), at(i, j + 1), at(i + 1, j + 1)};
      const auto onPicture = [&](float x, float y) { return low + (high - low) * Vector2(x, 1 - y); };
      // 1 - y turns the grid over, so row j + 1 gives the lower edge.
      m_Sprite.m_texCoords = {onPicture(corner.x, m_NormalisedVetices[i][j + 1].y),
                              onPicture(m_NormalisedVetices[i + 1][j + 1].x, m_NormalisedVetices[i + 1][j].y)};
      renderer->SubmitSprite(m_Sprite);
    }
  }
}
