#pragma once
#include "Kiv/SVG/scene/SVGCorners.h"
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// An image broken into shards that fly apart.
class SVGShatter final : public SVGTexturedEntity, public SVGCorners {
 public:
  static constexpr size_t SHATTER_WIDTH = 5, SHATTER_HEIGHT = 5, MAX_SPRITES = SHATTER_WIDTH * SHATTER_HEIGHT;

  SVGShatter();
  explicit SVGShatter(const SVGShatter& source);  // copies neither the shards, the distance nor the texture

  // 0 shows the intact image.
  void SetShatterDist(float distance) { m_ShatterDistance = distance; }
  float GetShatterDist() const { return m_ShatterDistance; }

  void Render() override;

 private:
  void CreateShards();
  void SubmitShard(TRWSpriteRenderer& renderer, size_t i, size_t j);

  // As fractions of the size.
  std::array<std::array<Vector2, SHATTER_HEIGHT + 1>, SHATTER_WIDTH + 1> m_NormalisedVetices;
  float m_ShatterDistance = 0;
};
