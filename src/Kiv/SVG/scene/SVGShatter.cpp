/*
 * Draws a textured image as a grid of irregular quads that are pushed outwards from its centre.
 * The grid is randomised once, at construction, and each render turns its cells into quads.
 * Neighbouring cells share vertices, so their edges meet when the distance is 0.
 */
#include "Kiv/SVG/scene/SVGShatter.h"

#include "engine/base/Random.h"

SVGShatter::SVGShatter() : SVGTexturedEntity(SVGEntityType_Shatter) { CreateShards(); }

SVGShatter::SVGShatter(const SVGShatter& source) : SVGTexturedEntity(source), SVGCorners(source) { CreateShards(); }

// Vertices on the outer edge are not moved.
void SVGShatter::CreateShards() {
  const auto vertexAt = [](size_t i, size_t count) {
    // Vertices lie .2 apart and move by at most .08, so neighbours stay at least .04 apart and no
    // shard folds over.
    constexpr float kJitter = .08f;
    return float(i) / float(count) + (i == 0 || i == count ? 0 : Random::Range(-kJitter, kJitter));
  };
  for (size_t i = 0; i <= SHATTER_WIDTH; i++)
    for (size_t j = 0; j <= SHATTER_HEIGHT; j++)
      m_NormalisedVetices[i][j] = {vertexAt(i, SHATTER_WIDTH), vertexAt(j, SHATTER_HEIGHT)};
}

void SVGShatter::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  if (!renderer || !GetTextureMapping()) return;
  for (size_t shard = 0; shard < MAX_SPRITES; shard++)
    SubmitShard(*renderer, shard / SHATTER_HEIGHT, shard % SHATTER_HEIGHT);
}

void SVGShatter::SubmitShard(TRWSpriteRenderer& renderer, size_t i, size_t j) {
  const auto& grid = m_NormalisedVetices;
  // Pushes the shard away from the centre. The push is weakest in the corners.
  constexpr float kHalfDiagonal = .70710677f;
  const Vector2 out = grid[i][j] - Vector2(.5f);
  // All four corners get this one push, so the shard keeps its shape. For shard (0, 0), `out` is
  // (-.5, -.5) and the factor 1.1 - 1 = .1, which moves it by -.05 times the distance on both
  // axes.
  const Vector2 push = out * m_ShatterDistance * (1.1f - glm::length(out) / kHalfDiagonal);
  const auto at = [&](size_t x, size_t y) { return GetAnchor() + GetSize() * grid[x][y] + push; };
  const auto texCoordAt = [&](float x, float y) { return glm::mix(m_TexCoord[0], m_TexCoord[1], Vector2(x, 1 - y)); };
  SubmitQuad(renderer, {at(i, j), at(i + 1, j), at(i, j + 1), at(i + 1, j + 1)},
             {texCoordAt(grid[i][j].x, grid[i][j + 1].y), texCoordAt(grid[i + 1][j + 1].x, grid[i + 1][j].y)});
}
