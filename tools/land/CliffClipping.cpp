#include "CliffClipping.h"

#include <algorithm>
#include <cmath>
#include <tuple>

// Interpolates to the point where one value equals `level`. Both triangles that share an edge must get exactly the same
// point, so the ends are always used in the same order.
static TerrainSample between(const TerrainSample& a, const TerrainSample& b, size_t value, float level) {
  const bool isSwapped = std::tuple(a.X(), a.Z()) > std::tuple(b.X(), b.Z());
  const TerrainSample &from = isSwapped ? b : a, &to = isSwapped ? a : b;
  const float share = (level - from.values[value]) / (to.values[value] - from.values[value]);
  TerrainSample middle;
  for (size_t i = 0; i < TerrainSample::eValues; i++) {
    const float p = from.values[i], q = to.values[i];
    middle.values[i] = p == q ? p : p + (q - p) * share;
  }
  middle.values[value] = level;
  return middle;
}

// Whether a tier's cliff is hidden here, under a higher tier or beyond the foot of the coast, so that it needs no
// clipping. Edges on the border of a hidden area are still clipped, because their other neighbour is.
static bool isNeverVisible(const ClippedPolygon& polygon, size_t tier, size_t tiers, bool isSide) {
  if (tier == 0) return false;
  for (size_t by = 0; by < tiers; by++) {
    if (by && by <= tier) continue;
    bool isCovered = true, isRim = true;
    for (const TerrainSample& sample : polygon) {
      isCovered &= by ? sample.Edge(by) >= 0 : sample.Edge(0) <= -1;
      isRim &= sample.Edge(by) == (by ? 0.f : -1.f);
    }
    if (isCovered && !(isSide && isRim)) return true;
  }
  return false;
}

// Splits a polygon where one of a tier's values, eEdge or eSlope, equals `level`.
static void clipAt(const ClippedPolygon& polygon, TerrainSample::Value kind, size_t tier, float level, size_t tiers,
                   std::vector<ClippedPolygon>& out) {
  const size_t value = kind + tier;
  const bool isHidden = isNeverVisible(polygon, tier, tiers, false);
  ClippedPolygon above, below, all;
  for (size_t i = 0; i < polygon.size(); i++) {
    const TerrainSample &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
    const float u = from.values[value] - level, v = to.values[value] - level;
    all.push_back(from);
    if (u >= 0) above.push_back(from);
    if (u <= 0) below.push_back(from);
    if (u * v >= 0 || (isHidden && isNeverVisible({from, to}, tier, tiers, true))) continue;
    all.push_back(between(from, to, value, level));
    above.push_back(all.back());
    below.push_back(all.back());
  }
  const auto isLine = [&](const ClippedPolygon& part) {
    return std::all_of(part.begin(), part.end(),
                       [&](const TerrainSample& sample) { return sample.values[value] == level; });
  };
  if (isHidden || isLine(polygon)) {
    out.push_back(all);
    return;
  }
  for (const ClippedPolygon* half : {&above, &below})
    if (half->size() > 2 && !isLine(*half)) out.push_back(*half);
}

std::vector<ClippedPolygon> clipAtCliffs(const ClippedPolygon& triangle, const TerrainShape& land) {
  const size_t tiers = land.GetTiers().size();
  // The sand of a beach ramp should meet the cliff in a straight line, not in a zigzag of triangles.
  std::vector<ClippedPolygon> polygons;
  clipAt(triangle, TerrainSample::eSlope, 0, gentleSlope(0), tiers, polygons);
  for (size_t i = 0; i < tiers; i++) {
    const size_t tier = i ? tiers - i : 0;
    for (int band = eLip; band <= eBands; band++) {
      if (band == eLowerRock && land.GetTiers()[tier].isBank) continue;
      std::vector<ClippedPolygon> cut;
      for (const ClippedPolygon& polygon : polygons)
        clipAt(polygon, TerrainSample::eEdge, tier, -kBandEdge[band], tiers, cut);
      polygons = std::move(cut);
    }
  }
  return polygons;
}

// Repeatedly cuts off the corner whose triangle is closest to equilateral.
std::vector<std::array<const TerrainSample*, 3>> triangulate(const ClippedPolygon& polygon) {
  std::vector<const TerrainSample*> left;
  for (const TerrainSample& sample : polygon) left.push_back(&sample);
  const auto area = [](Vector2 a, Vector2 b) { return std::abs(a.x * b.y - a.y * b.x); };

  std::vector<std::array<const TerrainSample*, 3>> triangles;
  while (left.size() > 2) {
    const size_t count = left.size();
    size_t best = 0;
    float bestShape = -1;
    for (size_t i = 0; i < count; i++) {
      const Vector2 a = left[(i + count - 1) % count]->Place(), b = left[i]->Place(),
                    c = left[(i + 1) % count]->Place();
      const float shape =
          area(b - a, c - b) / (glm::dot(b - a, b - a) + glm::dot(c - b, c - b) + glm::dot(a - c, a - c));
      bool leavesLine = count > 3;
      for (size_t k = 0; k < count; k++) leavesLine &= k == i || area(left[k]->Place() - a, a - c) <= 1e-5f;
      if (!leavesLine && shape > bestShape) bestShape = shape, best = i;
    }
    triangles.push_back({left[(best + count - 1) % count], left[best], left[(best + 1) % count]});
    left.erase(left.begin() + long(best));
  }
  return triangles;
}
