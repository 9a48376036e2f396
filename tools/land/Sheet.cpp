/*
 * Turns the land into coloured triangles in one pass. The square is halved again and again where
 * the lattice asks for it, each resulting triangle is cut along the bands of the rock faces, and
 * each slice is judged by its middle to find its tier, band, cover and colour. The slice is then
 * split into facets that share this look and get their own heights, light and normal. Neighbours
 * fit together because they share cached corner points and split their common side at the same
 * place.
 */
#include "Sheet.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "Lattice.h"
#include "Slices.h"
#include "engine/base/Noise.h"

namespace {

// Whose top or face a slice is: a tier and the band of its face, or its top.
struct Owner {
  static constexpr int kTop = -1;
  bool isBeach = true;
  size_t tier = 0;
  int band = kTop;
  float below = 0;  // height of the land at the foot
};

// An edge value of 0 or more means on a tier's top, between 0 and -1 on its face, and -1 or less
// beyond its foot. The last matching tier that rises above the land below it wins.
Owner findOwner(const Spot& middle, const Landform& land) {
  Owner owner;
  owner.below = middle.Land();
  if (middle.Edge(0) <= -1) return owner;
  owner.isBeach = false;
  for (size_t tier = 1; tier < land.GetTiers().size() && middle.Edge(0) >= 0; tier++) {
    const float height = land.GetTiers()[tier].height;
    if (middle.Edge(tier) <= -1 || height <= owner.below) continue;
    owner.tier = tier;
    // Only a top raises the land for the tiers after it. On tier 1 at height 2 and on the face of
    // tier 2, below stays 2, the foot of that face.
    if (middle.Edge(tier) >= 0) owner.below = height;
  }
  if (middle.Edge(owner.tier) < 0)
    for (owner.band = eLip; owner.band < eBands - 1 && -middle.Edge(owner.tier) > kBandEdge[owner.band + 1];)
      owner.band++;
  return owner;
}

// Whether a level triangle covers a part of a ground: no side of either keeps them apart.
bool covers(const Facet& facet, const Ground& ground) {
  const auto all = [&](auto holds) { return std::all_of(facet.corners, facet.corners + 3, holds); };
  // Exact equality: a single corner off the ground's height rules the triangle out.
  if (!all([&](auto& p) { return p.y == ground.height; })) return false;
  if (all([&](auto& p) { return p.x <= ground.left; }) || all([&](auto& p) { return p.x >= ground.right; }) ||
      all([&](auto& p) { return p.z <= ground.low; }) || all([&](auto& p) { return p.z >= ground.high; }))
    return false;
  for (int i = 0; i < 3; i++) {
    const Vector3 a = facet.corners[i], b = facet.corners[(i + 1) % 3], c = facet.corners[(i + 2) % 3];
    Vector2 out(b.z - a.z, a.x - b.x);
    if (glm::dot(out, Vector2(c.x - a.x, c.z - a.z)) > 0) out = -out;
    // The corner of the ground that reaches least far along out. If even this one lies on or
    // beyond the side, the side separates the two; the small tolerance makes a shared border count
    // as apart.
    const Vector2 nearest(out.x > 0 ? ground.left : ground.right, out.y > 0 ? ground.low : ground.high);
    if (glm::dot(out, nearest - Vector2(a.x, a.z)) >= -1e-4f) return false;
  }
  return true;
}

// What the bands of a rock face look like, from their upper rim to their lower one.
struct BandLook {
  const char* colour;
  float openAbove, openBelow, tone;
};
// Indexed by band, so the order must follow the band constants.
constexpr BandLook kBandLooks[eBands] = {
    {"grass", 1, .85f, -.03f}, {"soil", .70f, .85f, .02f}, {"cliff", .80f, .90f, .02f}, {"cliff", .86f, .50f, -.04f}};

class Dresser {
 public:
  Dresser(const Landform& land, const Palette& palette, std::vector<Facet>& facets)
      : m_land(land), m_palette(palette), m_facets(facets) {}

  void Dress(const Slice& slice) {
    Spot middle;
    // The mean of a convex slice lies inside it, away from the cuts on its border, where two bands
    // would both fit.
    for (const Spot& spot : slice)
      for (size_t i = 0; i < Spot::eValues; i++) middle.values[i] += spot.values[i] / float(slice.size());
    const Owner owner = findOwner(middle, m_land);
    const bool isFace = owner.band != Owner::kTop;
    // Ramps and steps lower than .3 units get no rock: a tier at 2.2 above land at 2 stays grass.
    // The coast is exempt from the height rule.
    const bool isGentle = isFace && (middle.Slope(owner.tier) > gentleSlope(owner.tier) ||
                                     (owner.tier && m_land.GetTiers()[owner.tier].height - owner.below < .3f));

    Facet facet;
    const bool isSand = owner.isBeach || (isGentle && owner.tier == 0 && owner.band >= eUpperRock);
    facet.cover = isSand ? LandFile::eSand : LandFile::eGrass;
    facet.colour = ColourOf(isSand ? "sand" : "grass");
    BandLook look{"", 1, 1, 0};
    if (isFace && !isGentle) {
      look = kBandLooks[owner.band];
      facet.cover = owner.band == eLip ? LandFile::eGrass : LandFile::eRock;
      facet.colour = ColourOf(look.colour);
      facet.isSmooth = false;
    }
    facet.tone = look.tone;
    for (const auto& triangle : inTriangles(slice)) {
      Facet part = facet;
      for (int i = 0; i < 3; i++) {
        const Spot& spot = *triangle[size_t(i)];
        part.corners[i] = {spot.X(), m_land.Surface(spot), spot.Z()};
        // Runs from 0 at the band's upper edge to 1 at its lower one. Halfway down the soil band
        // the sky is (.70 + .85) / 2 = .775 open.
        const float down = isFace ? (-spot.Edge(owner.tier) - kBandEdge[owner.band]) /
                                        (kBandEdge[owner.band + 1] - kBandEdge[owner.band])
                                  : 0;
        part.openSky[i] = lerp(look.openAbove, look.openBelow, down);
      }
      Finish(part, isFace, isGentle && owner.tier > 0 && owner.band > eLip && middle.Slope(owner.tier) < .6f);
    }
  }

 private:
  uint8_t ColourOf(const char* name) const { return uint8_t(m_palette.Find(name)); }

  void Finish(Facet& facet, bool isFace, bool isFlank) {
    auto& [a, b, c] = facet.corners;
    const auto& grounds = m_land.GetGrounds();
    facet.isBuildable =
        !isFace && std::any_of(grounds.begin(), grounds.end(), [&](auto& ground) { return covers(facet, ground); });
    // Depends on the position alone, so the same land gets the same tones each time. It is taken
    // before the swap below, which would change the key.
    const float chance = chanceAt(a.x + b.x, c.z);
    facet.normal = glm::cross(b - a, c - a);
    // A normal that points down means the wrong winding. The light values must move along with
    // their corners.
    if (facet.normal.y < 0) {
      std::swap(b, c);
      std::swap(facet.openSky[1], facet.openSky[2]);
      facet.normal = -facet.normal;
    }
    // Half the length is the cosine of 60 degrees, so this catches triangles steeper than that.
    if (isFlank && facet.normal.y < .5f * glm::length(facet.normal)) {  // the steep sides of a ramp
      facet.cover = LandFile::eRock;
      facet.colour = ColourOf("cliff");
    }
    if (facet.cover == LandFile::eRock) facet.tone += (chance - .5f) * .13f;
    m_facets.push_back(facet);
  }

  const Landform& m_land;
  const Palette& m_palette;
  std::vector<Facet>& m_facets;
};

// Cuts the whole square down to the triangles that the lattice asks for.
class Cutter {
 public:
  Cutter(const Landform& land, Dresser& dresser) : m_land(land), m_lattice(land), m_dresser(dresser) {}

  void CutAll() {
    // The two halves of the square share its diagonal. Halving stays on whole lattice points as
    // long as the side is a power of two.
    constexpr int side = Lattice::kSide;
    Halve({0, 0}, {side, side}, {side, 0});
    Halve({side, side}, {0, 0}, {0, side});
  }

 private:
  struct Point {
    int column, row;
  };

  // a and b are the ends of the long side.
  void Halve(Point a, Point b, Point c) {
    const Point middle{(a.column + b.column) / 2, (a.row + b.row) / 2};
    const bool isSmallest = std::abs(a.column - c.column) + std::abs(a.row - c.row) <= 1;
    // Both triangles at a long side ask about the same middle, so either both split there or
    // neither does, and no gap opens.
    if (!isSmallest && m_lattice.IsUsed(middle.column, middle.row)) {
      Halve(c, a, middle);
      Halve(b, c, middle);
      return;
    }
    for (const Slice& slice : cutAlongFaces({FindSpot(a), FindSpot(b), FindSpot(c)}, m_land)) m_dresser.Dress(slice);
  }

  const Spot& FindSpot(Point point) {
    // Each point is computed once, so all triangles around it get identical values. References
    // into a map stay valid while others are added.
    auto [found, isNew] = m_spots.try_emplace({point.column, point.row});
    if (!isNew) return found->second;
    float x = LandFile::kCorner.x + float(point.column), z = LandFile::kCorner.y + float(point.row);
    bool isFree = point.column > 0 && point.row > 0 && point.column < Lattice::kSide && point.row < Lattice::kSide;
    // Points on the outer border or within 1.5 units of a building ground keep their lattice
    // place, so those rims stay straight.
    for (const Ground& ground : m_land.GetGrounds()) isFree &= ground.Distance(x, z) > 1.5f;
    if (isFree) {  // away from the grounds nothing needs to lie on the lattice
      x += (chanceAt(x, z + 500) - .5f) * .42f;
      z += (chanceAt(x + 500, z) - .5f) * .42f;
    }
    return found->second = m_land.At(x, z);
  }

  const Landform& m_land;
  const Lattice m_lattice;
  Dresser& m_dresser;
  std::map<std::pair<int, int>, Spot> m_spots;
};

}  // namespace

std::vector<Facet> cutSheet(const Landform& land, const Palette& palette) {
  // The dresser writes into this list by reference.
  std::vector<Facet> facets;
  Dresser dresser(land, palette, facets);
  Cutter(land, dresser).CutAll();
  return facets;
}
