/*
 * Builds the terrain's triangles from its shape. Subdivision splits the square down to the detail
 * the adaptive grid wants, clipAtCliffs divides each triangle at the cliff bands, and
 * TriangleEmitter classifies each polygon by its average sample before it triangulates and stores
 * it. Samples carry the edge and slope values of the tiers along with the position, so
 * classification and heights need no new lookup of the land. Corner samples are cached by grid
 * point, which keeps neighbouring triangles joined.
 */
#include "TerrainMesh.h"

#include <algorithm>
#include <cmath>
#include <map>

#include "AdaptiveGrid.h"
#include "CliffClipping.h"
#include "engine/base/Noise.h"

namespace {

// The part of the terrain that a polygon belongs to: the beach, the top of a tier, or a band of its cliff.
struct SurfaceKind {
  static constexpr int kTop = -1;
  // The defaults describe the beach, which is what remains when the sample lies beyond the foot of
  // the coast.
  bool isBeach = true;
  size_t tier = 0;
  int band = kTop;
  float below = 0;  // the height at the cliff's foot
};

SurfaceKind findSurfaceKind(const TerrainSample& middle, const TerrainShape& land) {
  SurfaceKind kind;
  kind.below = middle.Land();
  if (middle.Edge(0) <= -1) return kind;
  kind.isBeach = false;
  // Tiers count only on top of the coast; on the coast's own face the loop is skipped and tier
  // stays 0.
  for (size_t tier = 1; tier < land.GetTiers().size() && middle.Edge(0) >= 0; tier++) {
    const float height = land.GetTiers()[tier].height;
    // Skips tiers whose foot is not reached and tiers that do not rise above the ground found so
    // far. With ground at 3, a tier of height 2 changes nothing.
    if (middle.Edge(tier) <= -1 || height <= kind.below) continue;
    kind.tier = tier;
    if (middle.Edge(tier) >= 0) kind.below = height;
  }
  // Walks down the bands until the next edge lies deeper than the sample. The last band takes
  // whatever remains.
  if (middle.Edge(kind.tier) < 0)
    for (kind.band = eLip; kind.band < eBands - 1 && -middle.Edge(kind.tier) > kBandEdge[kind.band + 1];) kind.band++;
  return kind;
}

// Whether a triangle overlaps a ground and has its height. It uses the separating axis theorem.
bool covers(const TerrainTriangle& triangle, const Ground& ground) {
  const auto all = [&](auto holds) { return std::all_of(triangle.corners, triangle.corners + 3, holds); };
  if (!all([&](auto& p) { return p.y == ground.height; })) return false;
  // A quick test along the axes of the ground. Triangles that merely touch its border do not
  // count.
  if (all([&](auto& p) { return p.x <= ground.left; }) || all([&](auto& p) { return p.x >= ground.right; }) ||
      all([&](auto& p) { return p.z <= ground.low; }) || all([&](auto& p) { return p.z >= ground.high; }))
    return false;
  for (int i = 0; i < 3; i++) {
    const Vector3 a = triangle.corners[i], b = triangle.corners[(i + 1) % 3], c = triangle.corners[(i + 2) % 3];
    // A normal of the edge as seen from above, turned away from the third corner so that it points
    // out of the triangle.
    Vector2 out(b.z - a.z, a.x - b.x);
    if (glm::dot(out, Vector2(c.x - a.x, c.z - a.z)) > 0) out = -out;
    const Vector2 nearest(out.x > 0 ? ground.left : ground.right, out.y > 0 ? ground.low : ground.high);
    // A ground that starts exactly at the edge gives 0, which is above the tolerance, so it is not
    // covered.
    if (glm::dot(out, nearest - Vector2(a.x, a.z)) >= -1e-4f) return false;
  }
  return true;
}

// The colours of a cliff's bands, and their sky visibility at the upper and lower edge.
struct BandLook {
  const char* colour;
  float openAbove, openBelow, tone;
};
constexpr BandLook kBandLooks[eBands] = {
    {"grass", 1, .85f, -.03f}, {"soil", .70f, .85f, .02f}, {"cliff", .80f, .90f, .02f}, {"cliff", .86f, .50f, -.04f}};

class TriangleEmitter {
 public:
  TriangleEmitter(const TerrainShape& land, const Palette& palette, std::vector<TerrainTriangle>& triangles)
      : m_land(land), m_palette(palette), m_triangles(triangles) {}

  void Emit(const ClippedPolygon& polygon) {
    TerrainSample middle;
    // Dividing each sample first gives the average directly. It lies within the convex polygon, so
    // it falls clearly into one band.
    for (const TerrainSample& sample : polygon)
      for (size_t i = 0; i < TerrainSample::eValues; i++) middle.values[i] += sample.values[i] / float(polygon.size());
    const SurfaceKind kind = findSurfaceKind(middle, m_land);
    const bool isFace = kind.band != SurfaceKind::kTop;
    // A gentle cliff is drawn as walkable-looking grass or sand instead of rock, either because
    // its slope value exceeds the tier's limit or because the step is lower than .3 units.
    const bool isGentle = isFace && (middle.Slope(kind.tier) > gentleSlope(kind.tier) ||
                                     (kind.tier && m_land.GetTiers()[kind.tier].height - kind.below < .3f));

    TerrainTriangle common;
    // On a gentle coast the two covers meet at the upper rock band: from there down it is sand,
    // above it grass.
    const bool isSand = kind.isBeach || (isGentle && kind.tier == 0 && kind.band >= eUpperRock);
    common.cover = isSand ? LandFile::eSand : LandFile::eGrass;
    common.colour = ColourOf(isSand ? "sand" : "grass");
    // Tops and gentle faces keep these values: full sky at both ends and no change of tone.
    BandLook look{"", 1, 1, 0};
    if (isFace && !isGentle) {
      look = kBandLooks[kind.band];
      common.cover = kind.band == eLip ? LandFile::eGrass : LandFile::eRock;
      common.colour = ColourOf(look.colour);
      common.isSmooth = false;
    }
    common.tone = look.tone;
    // The triangles of one polygon share cover, colour and base tone; height and sky visibility
    // are set for each corner.
    for (const auto& samples : triangulate(polygon)) {
      TerrainTriangle triangle = common;
      for (int i = 0; i < 3; i++) {
        const TerrainSample& sample = *samples[size_t(i)];
        triangle.corners[i] = {sample.X(), m_land.Surface(sample), sample.Z()};
        const float down = isFace ? (-sample.Edge(kind.tier) - kBandEdge[kind.band]) /
                                        (kBandEdge[kind.band + 1] - kBandEdge[kind.band])
                                  : 0;
        triangle.skyVisibility[i] = lerp(look.openAbove, look.openBelow, down);
      }
      // Marks polygons that may be a ramp's side, on higher tiers and below the lip. Finish
      // decides for each triangle by its real steepness.
      Finish(triangle, isFace, isGentle && kind.tier > 0 && kind.band > eLip && middle.Slope(kind.tier) < .6f);
    }
  }

 private:
  uint8_t ColourOf(const char* name) const { return uint8_t(m_palette.Find(name)); }

  void Finish(TerrainTriangle& triangle, bool isFace, bool isFlank) {
    // These names refer to the corners themselves, so the swap below reorders the stored triangle.
    auto& [a, b, c] = triangle.corners;
    const auto& grounds = m_land.GetGrounds();
    triangle.isBuildable =
        !isFace && std::any_of(grounds.begin(), grounds.end(), [&](auto& ground) { return covers(triangle, ground); });
    const float chance = hashPosition(a.x + b.x, c.z);
    // The cross product is left unscaled: its length is twice the triangle's area.
    triangle.normal = glm::cross(b - a, c - a);
    if (triangle.normal.y < 0) {
      std::swap(b, c);
      std::swap(triangle.skyVisibility[1], triangle.skyVisibility[2]);
      triangle.normal = -triangle.normal;
    }
    if (isFlank && triangle.normal.y < .5f * glm::length(triangle.normal)) {  // the steep sides of a ramp
      triangle.cover = LandFile::eRock;
      triangle.colour = ColourOf("cliff");
    }
    // Varies rock by at most .065 either way for a hash from 0 to 1; a hash of .9 adds .052.
    if (triangle.cover == LandFile::eRock) triangle.tone += (chance - .5f) * .13f;
    m_triangles.push_back(triangle);
  }

  const TerrainShape& m_land;
  const Palette& m_palette;
  std::vector<TerrainTriangle>& m_triangles;
};

// Splits the terrain's square into the triangles of the adaptive grid.
class Subdivision {
 public:
  Subdivision(const TerrainShape& land, TriangleEmitter& emitter) : m_land(land), m_grid(land), m_emitter(emitter) {}

  void Run() {
    constexpr int side = AdaptiveGrid::kSide;
    // The first two points must be the ends of the diagonal, since Divide splits between them.
    Divide({0, 0}, {side, side}, {side, 0});
    Divide({side, side}, {0, 0}, {0, side});
  }

 private:
  struct Point {
    int column, row;
  };

  // a and b are the ends of the longest edge.
  void Divide(Point a, Point b, Point c) {
    const Point middle{(a.column + b.column) / 2, (a.row + b.row) / 2};
    // With short sides of one unit, as in (0,0), (1,1), (1,0), the middle of the long edge would
    // fall between grid points.
    const bool isSmallest = std::abs(a.column - c.column) + std::abs(a.row - c.row) <= 1;
    if (!isSmallest && m_grid.IsUsed(middle.column, middle.row)) {
      // The old short edges become the long edges of the halves, so the order of the arguments
      // keeps the rule for a and b.
      Divide(c, a, middle);
      Divide(b, c, middle);
      return;
    }
    for (const ClippedPolygon& polygon : clipAtCliffs({FindSample(a), FindSample(b), FindSample(c)}, m_land))
      m_emitter.Emit(polygon);
  }

  const TerrainSample& FindSample(Point point) {
    // A new entry is empty until the last line of this method fills it.
    auto [found, isNew] = m_samples.try_emplace({point.column, point.row});
    if (!isNew) return found->second;
    float x = LandFile::kCorner.x + float(point.column), z = LandFile::kCorner.y + float(point.row);
    bool isFree =
        point.column > 0 && point.row > 0 && point.column < AdaptiveGrid::kSide && point.row < AdaptiveGrid::kSide;
    for (const Ground& ground : m_land.GetGrounds()) isFree &= ground.Distance(x, z) > 1.5f;
    if (isFree) {  // moves points off the grid for a natural look
      // Moves a point by at most .21 units on each axis for a hash from 0 to 1. The offset of 500
      // gives the two axes different hashes.
      x += (hashPosition(x, z + 500) - .5f) * .42f;
      z += (hashPosition(x + 500, z) - .5f) * .42f;
    }
    // The land is sampled at the moved place, so height and edge values match where the corner
    // really is.
    return found->second = m_land.At(x, z);
  }

  const TerrainShape& m_land;
  const AdaptiveGrid m_grid;
  TriangleEmitter& m_emitter;
  std::map<std::pair<int, int>, TerrainSample> m_samples;
};

}  // namespace

std::vector<TerrainTriangle> buildTerrainMesh(const TerrainShape& land, const Palette& palette) {
  std::vector<TerrainTriangle> triangles;
  TriangleEmitter emitter(land, palette, triangles);
  // The emitter and the list must outlive this run, as both are used by reference.
  Subdivision(land, emitter).Run();
  return triangles;
}
