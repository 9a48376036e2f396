/*
 * Bakes the paths, streams, shore and sky visibility of an island into the channels of one texel
 * grid. Routes and ponds are first painted as depths in units, positive inside and negative
 * outside, and the terrain heights are sampled at the same texel centres. The last loop scales
 * these to bytes. The finished map has to be in the land file before addLand runs, which looks up
 * streams in it.
 */
#include "GroundMapBuilder.h"

#include <algorithm>
#include <cmath>

#include "Curves.h"
#include "engine/base/Noise.h"

namespace {

constexpr int kSide = GroundMap::kTexels;
constexpr size_t kTexels = size_t(kSide) * kSide;
constexpr float kReach = 4;  // units; distances to paths and rivers are computed up to here
// Low enough that untouched texels end as 0 in both channels: .5 - 9 / 4 is far below 0.
constexpr float kOutside = -9;

Vector2 positionOf(int column, int row) { return GroundMap::kOrigin + (Vector2(column, row) + .5f) * GroundMap::kUnit; }

// Writes how far each texel is inside a path or river.
void paintRoute(const Route& route, std::vector<float>& depths) {
  for (size_t i = 0; i + 1 < route.points.size(); i++) {
    const Vector2 from = route.points[i], to = route.points[i + 1];
    // Only texels in the box around the segment, grown by kReach, are measured.
    const Vector2 low = (glm::min(from, to) - GroundMap::kOrigin - kReach) / GroundMap::kUnit;
    const Vector2 high = (glm::max(from, to) - GroundMap::kOrigin + kReach) / GroundMap::kUnit;
    for (int row = std::max(int(low.y), 0); row <= std::min(int(high.y), kSide - 1); row++)
      for (int column = std::max(int(low.x), 0); column <= std::min(int(high.x), kSide - 1); column++) {
        float& depth = depths[size_t(row * kSide + column)];
        // The maximum joins segments and crossing routes without a seam, whatever their order.
        depth = std::max(depth, route.width * .5f - distanceToLine({from, to}, false, positionOf(column, row)));
      }
  }
}

void paintPond(const Pond& pond, uint32_t seed, std::vector<float>& depths) {
  for (int row = 0; row < kSide; row++)
    for (int column = 0; column < kSide; column++) {
      const Vector2 position = positionOf(column, row);
      const float inside = pond.radius - distance(position, pond.middle);
      // Skips the noise where the pond is too far away to matter.
      if (inside < -kReach) continue;
      const float wobble = (fractalNoise(position.x * .5f, position.y * .5f, seed + 5, 2) - .5f) * 1.1f;
      float& depth = depths[size_t(row * kSide + column)];
      depth = std::max(depth, inside + wobble);
    }
}

uint8_t toByte(float share) { return uint8_t(clamp01(share) * 255); }

}  // namespace

GroundMap buildGroundMap(const Island& island) {
  const IslandSource& source = island.GetSource();
  std::vector<float> paths(kTexels, kOutside), streams(kTexels, kOutside), heights(kTexels);
  for (const Route& path : source.paths) paintRoute(path, paths);
  for (const Route& river : source.rivers) paintRoute(river, streams);
  for (const Pond& pond : source.ponds) paintPond(pond, source.seed, streams);
  for (int row = 0; row < kSide; row++)
    for (int column = 0; column < kSide; column++) {
      const Vector2 position = positionOf(column, row);
      heights[size_t(row * kSide + column)] = island.Height(position.x, position.y);
    }

  std::vector<float> around = heights;  // ground below its surroundings sees less of the sky
  // Repeated box blurs come close to a Gaussian blur.
  for (int pass = 0; pass < 3; pass++) blur(around, kSide, 5);
  GroundMap map;
  map.m_texels.resize(kTexels * GroundMap::eChannels);
  for (size_t i = 0; i < kTexels; i++) {
    const Vector2 position = positionOf(int(i % kSide), int(i / kSide));
    const float shore = island.Shore(position.x, position.y), above = heights[i] - around[i];
    // Ground 1 unit below its surroundings gets .58, level ground 1, and high ground up to 1.12,
    // which stays below 1 after the factor .86.
    const float open = (1 - clamp01(-above * .42f)) * (1 + clamp01(above * .15f) * .12f);
    uint8_t* texel = &map.m_texels[i * GroundMap::eChannels];
    // The edge of a path is stored as .5, and the value reaches 0 at 2 units outside.
    texel[GroundMap::ePath] = toByte(.5f + paths[i] / 4);
    texel[GroundMap::eSkyVisibility] = toByte(open * .86f);
    texel[GroundMap::eShore] = GroundMap::EncodeShore(shore);
    // The edge of a stream is stored as .55, and the value reaches 0 at 2.2 units outside, well
    // within kReach.
    texel[GroundMap::eStream] = toByte(.55f + streams[i] / 4);
  }
  return map;
}
