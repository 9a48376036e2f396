/*
 * Reads and paints the ground map by world position. At picks the texel and scales its byte to
 * 0..1, and GetShore turns that into a distance that EncodeShore can store. Shade and
 * PaintBareEarth give forTexelsNear a callback, which receives the index of a texel's first
 * channel and its distance to the footprint.
 */
#include "engine/ground/GroundMap.h"

#include <algorithm>
#include <cmath>

namespace {

// Calls `visit` with every texel within `reach` units of a position, and its signed distance to a box around that
// position, which is negative inside.
template <class Visit>
void forTexelsNear(Vector2 middle, Vector2 half, float reach, Visit visit) {
  constexpr int last = GroundMap::kTexels - 1;
  // A plain cast would round -0.5 up to texel 0, so this rounds down. After clipping, an area
  // beside the map gives an empty range.
  const auto texel = [](float position) { return int(std::floor((position - GroundMap::kOrigin) / GroundMap::kUnit)); };
  const int left = std::max(texel(middle.x - reach), 0), right = std::min(texel(middle.x + reach), last);
  const int low = std::max(texel(middle.y - reach), 0), high = std::min(texel(middle.y + reach), last);
  for (int row = low; row <= high; row++)
    for (int column = left; column <= right; column++) {
      const Vector2 position = GroundMap::kOrigin + (Vector2(column, row) + .5f) * GroundMap::kUnit;
      const Vector2 out = glm::abs(position - middle) - half;
      // The first term measures outside the box, the second inside: `out` of (3, 4) gives 5, and
      // (-2, -1) gives -1.
      const float signedDistance = glm::length(glm::max(out, Vector2(0))) + std::min(std::max(out.x, out.y), 0.f);
      visit(size_t(row * GroundMap::kTexels + column) * GroundMap::eChannels, signedDistance);
    }
}

}  // namespace

float GroundMap::At(Channel channel, float x, float z) const {
  // Positions outside the map read the nearest edge texel.
  const auto texel = [](float position) { return std::clamp(int((position - kOrigin) / kUnit), 0, kTexels - 1); };
  return float(m_texels[size_t(texel(z) * kTexels + texel(x)) * eChannels + channel]) / 255;
}

float GroundMap::GetShore(float x, float z) const {
  // A stored .85 is the shoreline. Down to .35, which is -4 units, the scale is linear; beyond
  // that the square term covers more distance per step.
  const float offshore = .85f - At(eShore, x, z), far = std::max(offshore - .5f, 0.f);
  return -8 * offshore - 80 * far * far;
}

// The inverse of GetShore. Up to 4 units from the shore, where the sea has lines of foam, the steps are 1/32 unit.
uint8_t GroundMap::EncodeShore(float inland) {
  // Solves the quadratic for the far part. For -7 the root is 4, so offshore is .5 + 3 / 20 = .65
  // and the byte is 51, which GetShore reads back as -7.
  const float offshore = inland > -4 ? -inland / 8 : .5f + (std::sqrt(1 - 5 * (inland + 4)) - 1) / 20;
  return uint8_t(clamp01(.85f - offshore) * 255 + .5f);
}

void GroundMap::Shade(Vector2 middle, Vector2 half, float amount, float soft) {
  const float reach = std::max(half.x, half.y) + soft + 2 * kUnit;
  forTexelsNear(middle, half * .85f, reach, [&](size_t texel, float signedDistance) {
    uint8_t& open = m_texels[texel + eSkyVisibility];
    // Scales the old value, so overlapping footprints add up: with an amount of .5, 200 becomes
    // 100 and then 50.
    open = uint8_t(float(open) * (1 - amount * (1 - smoothStep(-.1f * soft, soft, signedDistance))));
  });
}

void GroundMap::PaintBareEarth(Vector2 middle, Vector2 half, float soft) {
  // The paint fades to 0 at soft + 2 units from the footprint, hence the extra 2.
  const float reach = std::max(half.x, half.y) + soft + 2 + 2 * kUnit;
  forTexelsNear(middle, half, reach, [&](size_t texel, float signedDistance) {
    uint8_t& path = m_texels[texel + ePath];
    // Gives 1 at soft - 2 units, .5 at soft and 0 at soft + 2. The maximum keeps existing paths
    // from being weakened.
    path = std::max(path, uint8_t(clamp01(.5f + (soft - signedDistance) / 4) * 255));
  });
}
