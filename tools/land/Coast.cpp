/*
 * Turns the outline of an island into a grid of signed distances to the shore. The constructor
 * samples the outline with its noise and coves at coarse points, interpolates these to decide
 * which texels are land, and has transformToDistances measure the distances. Shore then reads the
 * blurred grid.
 */
#include "Coast.h"

#include <algorithm>
#include <cmath>

#include "Curves.h"
#include "SmoothMinMax.h"
#include "engine/base/Noise.h"

constexpr int kCoarse = 256;  // cells per side; the outline is sampled coarsely and then interpolated

static float insideCoast(const IslandSource& source, Vector2 position) {
  float inside = distanceToLine(source.coast, true, position) * (isInside(source.coast, position) ? 1.f : -1.f);
  inside += (fractalNoise(position.x * .13f, position.y * .13f, source.seed, 3) - .5f) * source.coastRough * 2;
  for (const Circle& cove : source.coves) {
    // The circles apply in source order, so a later one can fill what an earlier one has cut.
    const float within = cove.Inside(position);
    inside = cove.cuts ? smoothMin(inside, -within, 3) : smoothMax(inside, within, 4);
  }
  return inside;
}

Coast::Coast(const IslandSource& source) {
  constexpr int row = kCoarse + 1;
  std::vector<float> coarse;
  for (int b = 0; b < row; b++)
    for (int a = 0; a < row; a++)
      coarse.push_back(insideCoast(source, GroundMap::kOrigin + Vector2(a, b) * (GroundMap::kSize / kCoarse)));

  constexpr size_t texels = size_t(kSide) * kSide;
  std::vector<float> toLand(texels), toSea(texels);
  for (int b = 0; b < kSide; b++)
    for (int a = 0; a < kSide; a++) {
      // The coordinates stay below kCoarse, so the row and column after the cell exist too.
      const Vector2 at = (Vector2(a, b) + .5f) * (float(kCoarse) / kSide), cell = glm::floor(at), share = at - cell;
      const float* corner = &coarse[size_t(int(cell.y) * row + int(cell.x))];
      const bool isLand =
          lerp(lerp(corner[0], corner[1], share.x), lerp(corner[row], corner[row + 1], share.x), share.y) > 0;
      const size_t texel = size_t(b * kSide + a);
      toLand[texel] = isLand ? 0 : 1e10f;
      toSea[texel] = isLand ? 1e10f : 0;
    }
  transformToDistances(toLand, kSide);
  transformToDistances(toSea, kSide);
  m_shore.resize(texels);
  // One of the two distances is 0 for each texel, which makes land positive and sea negative.
  for (size_t i = 0; i < texels; i++) m_shore[i] = (std::sqrt(toSea[i]) - std::sqrt(toLand[i])) * GroundMap::kUnit;
  // Neighbouring texels across the shoreline hold about 1 and -1 units of distance in texels,
  // never 0; the blur softens that step.
  blur(m_shore, kSide, 2);
}

float Coast::Shore(Vector2 position) const {
  const Vector2 at = (position - GroundMap::kOrigin) / GroundMap::kUnit - .5f;
  const int column = std::clamp(int(at.x), 0, kSide - 2), row = std::clamp(int(at.y), 0, kSide - 2);
  const float* texel = &m_shore[size_t(row * kSide + column)];
  const float right = at.x - float(column), up = at.y - float(row);
  return lerp(lerp(texel[0], texel[1], right), lerp(texel[kSide], texel[kSide + 1], right), up);
}
