#include "Slices.h"

#include <algorithm>
#include <cmath>
#include <tuple>

// The place between two others where one of their values is `level`. Both triangles at a side must find the same place
// to the last bit, so the ends are always taken in one order.
static Spot between(const Spot& a, const Spot& b, size_t value, float level) {
  const bool isSwapped = std::tuple(a.X(), a.Z()) > std::tuple(b.X(), b.Z());
  const Spot &from = isSwapped ? b : a, &to = isSwapped ? a : b;
  const float share = (level - from.values[value]) / (to.values[value] - from.values[value]);
  Spot middle;
  for (size_t i = 0; i < Spot::eValues; i++) {
    const float p = from.values[i], q = to.values[i];
    middle.values[i] = p == q ? p : p + (q - p) * share;
  }
  middle.values[value] = level;
  return middle;
}

// Nobody sees a tier's face below the top of a higher tier or beyond the foot of the coast: places there need no cuts.
// A side that lies just on the rim of such a place does, for its other neighbour's sake.
static bool isUnseen(const Slice& slice, size_t tier, size_t tiers, bool isSide) {
  if (tier == 0) return false;
  for (size_t by = 0; by < tiers; by++) {
    if (by && by <= tier) continue;
    bool isCovered = true, isRim = true;
    for (const Spot& spot : slice) {
      isCovered &= by ? spot.Edge(by) >= 0 : spot.Edge(0) <= -1;
      isRim &= spot.Edge(by) == (by ? 0.f : -1.f);
    }
    if (isCovered && !(isSide && isRim)) return true;
  }
  return false;
}

// Cuts a slice in two where one of a tier's values, Spot::eEdge or Spot::eSlope, is `level`.
static void cutAt(const Slice& slice, Spot::Value kind, size_t tier, float level, size_t tiers,
                  std::vector<Slice>& out) {
  const size_t value = kind + tier;
  const bool staysWhole = isUnseen(slice, tier, tiers, false);
  Slice above, below, all;
  for (size_t i = 0; i < slice.size(); i++) {
    const Spot &from = slice[i], &to = slice[(i + 1) % slice.size()];
    const float u = from.values[value] - level, v = to.values[value] - level;
    all.push_back(from);
    if (u >= 0) above.push_back(from);
    if (u <= 0) below.push_back(from);
    if (u * v >= 0 || (staysWhole && isUnseen({from, to}, tier, tiers, true))) continue;
    all.push_back(between(from, to, value, level));
    above.push_back(all.back());
    below.push_back(all.back());
  }
  const auto isLine = [&](const Slice& part) {
    return std::all_of(part.begin(), part.end(), [&](const Spot& spot) { return spot.values[value] == level; });
  };
  if (staysWhole || isLine(slice)) {
    out.push_back(all);
    return;
  }
  for (const Slice* half : {&above, &below})
    if (half->size() > 2 && !isLine(*half)) out.push_back(*half);
}

std::vector<Slice> cutAlongFaces(const Slice& triangle, const Landform& land) {
  const size_t tiers = land.GetTiers().size();
  // The sand of a ramp to the beach meets the cliff along one line, not triangle by triangle.
  std::vector<Slice> slices;
  cutAt(triangle, Spot::eSlope, 0, gentleSlope(0), tiers, slices);
  for (size_t i = 0; i < tiers; i++) {
    const size_t tier = i ? tiers - i : 0;
    for (int band = eLip; band <= eBands; band++) {
      if (band == eLowerRock && land.GetTiers()[tier].isBank) continue;
      std::vector<Slice> cut;
      for (const Slice& slice : slices) cutAt(slice, Spot::eEdge, tier, -kBandEdge[band], tiers, cut);
      slices = std::move(cut);
    }
  }
  return slices;
}

// Cuts off the fattest corner until nothing is left.
std::vector<std::array<const Spot*, 3>> inTriangles(const Slice& slice) {
  std::vector<const Spot*> left;
  for (const Spot& spot : slice) left.push_back(&spot);
  const auto area = [](Vector2 a, Vector2 b) { return std::abs(a.x * b.y - a.y * b.x); };

  std::vector<std::array<const Spot*, 3>> triangles;
  while (left.size() > 2) {
    const size_t count = left.size();
    size_t best = 0;
    float fattest = -1;
    for (size_t i = 0; i < count; i++) {
      const Vector2 a = left[(i + count - 1) % count]->Place(), b = left[i]->Place(),
                    c = left[(i + 1) % count]->Place();
      const float fat = area(b - a, c - b) / (glm::dot(b - a, b - a) + glm::dot(c - b, c - b) + glm::dot(a - c, a - c));
      bool isRestLine = count > 3;
      for (size_t k = 0; k < count; k++) isRestLine &= k == i || area(left[k]->Place() - a, a - c) <= 1e-5f;
      if (!isRestLine && fat > fattest) fattest = fat, best = i;
    }
    triangles.push_back({left[(best + count - 1) % count], left[best], left[(best + 1) % count]});
    left.erase(left.begin() + long(best));
  }
  return triangles;
}
