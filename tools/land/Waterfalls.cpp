/*
 * Turns the steep drops along a river's route into small models of falling water. The route is
 * sampled on the terrain at short steps, and the samples are searched for a quick descent. Those
 * around it become a RiverProfile, which must get its sides before its water heights, because the
 * heights are measured across the full width. A strip of triangles is then built from the profile,
 * with positions relative to its first sample.
 */
#include "Waterfalls.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr float kStep = .1f;       // units between two samples along the river
constexpr size_t kLevelSteps = 4;  // samples of level water at both ends
constexpr float kMinDrop = .5f;

// The centre line of a river where it crosses a cliff, including some level water above and below.
struct RiverProfile {
  std::vector<Vector3> points;
  std::vector<Vector3> across;  // from the centre to the left edge
  std::vector<float> heights;   // of the water surface
};

// Sampling starts afresh at the beginning of every segment, so a bend is hit exactly and the last
// step of a segment may be shorter than kStep. The route's final point is left out. A segment of
// length zero adds nothing, so there is no division by zero.
std::vector<Vector3> followRiver(const Route& river, const Island& island) {
  std::vector<Vector3> points;
  for (size_t i = 0; i + 1 < river.points.size(); i++) {
    const float length = distance(river.points[i], river.points[i + 1]);
    for (float done = 0; done < length; done += kStep) {
      const Vector2 position = lerp(river.points[i], river.points[i + 1], done / length);
      points.emplace_back(position.x, island.Height(position.x, position.y), position.y);
    }
  }
  return points;
}

// Takes the direction from the previous sample to the next one, or from the sample itself at an
// end, and turns it by a right angle in the horizontal plane. The sides stay level however steep
// the river is.
void findSides(RiverProfile& profile, float width) {
  for (size_t i = 0; i < profile.points.size(); i++) {
    const Vector3 ahead = profile.points[std::min(i + 1, profile.points.size() - 1)] - profile.points[i ? i - 1 : 0];
    profile.across.push_back(normalised(Vector3(-ahead.z, 0, ahead.x)) * width * .5f);
  }
}

// The water surface is the upper hull of the terrain below it, so it falls slightly in front of the cliff.
void findHeights(RiverProfile& profile, const Island& island) {
  const size_t count = profile.points.size();
  auto& heights = profile.heights;
  heights.assign(count, -9);
  for (size_t i = 0; i < count; i++)
    for (float side : {-.9f, 0.f, .9f})
      for (size_t before : {i, i ? i - 1 : 0, i > 1 ? i - 2 : 0}) {
        // The two samples before this one count as well, so the water keeps the height of the lip
        // for .2 units beyond it.
        const Vector3 position = profile.points[before] + profile.across[i] * side;
        heights[i] = std::max(heights[i], island.Height(position.x, position.z) + .04f);
      }
  // Each pass lifts a sample to the mean of its neighbours if it is lower, and never lowers one:
  // 1, 0, 0 becomes 1, .5, 0. The first and the last sample keep their height.
  for (int pass = 0; pass < 12; pass++)
    for (size_t i = 1; i + 1 < count; i++) heights[i] = std::max(heights[i], (heights[i - 1] + heights[i + 1]) * .5f);
}

// Whether the cliff still rises beside the river. This happens where the river crosses the cliff diagonally.
bool isBelowRock(const std::vector<Vector3>& points, size_t at, float width, const Island& island) {
  const Vector3 ahead = points[std::min(at + 1, points.size() - 1)] - points[at ? at - 1 : 0];
  const Vector3 across = normalised(Vector3(-ahead.z, 0, ahead.x)) * width * .5f;
  // The margin of .15 keeps small bumps on the bank from lengthening the fall.
  const auto rises = [&](const Vector3& side) { return island.Height(side.x, side.z) > points[at].y + .15f; };
  return rises(points[at] + across) || rises(points[at] - across);
}

// A strip of triangles whose edges are bent down.
ModelMesh::Detail makeStrip(const RiverProfile& profile, uint8_t colour) {
  constexpr int kEdges = 4;
  constexpr float kAcross[kEdges] = {-1.06f, -.94f, .94f, 1.06f}, kDown[kEdges] = {.3f, 0, 0, .3f};
  ModelMesh::Detail strip;
  const size_t count = profile.points.size();
  // Every second sample gets a row of four vertices, but its normal uses the samples directly
  // before and after it.
  for (size_t i = 0; i < count; i += 2) {
    const size_t next = std::min(i + 1, count - 1), last = i ? i - 1 : 0;
    const auto waterAt = [&](size_t point) {
      return Vector3(profile.points[point].x, profile.heights[point], profile.points[point].z);
    };
    Vector3 normal = normalised(glm::cross(waterAt(next) - waterAt(last), profile.across[i]));
    if (normal.y < 0) normal = -normal;
    for (int edge = 0; edge < kEdges; edge++) {
      const Vector3 position = waterAt(i) + profile.across[i] * kAcross[edge] - kUp * kDown[edge] - profile.points[0];
      ModelVertex vertex{{position.x, position.y, position.z}, {}, 0, colour, 235, 132, 60, 0, {}};
      for (int axis = 0; axis < 3; axis++) vertex.normal[axis] = int8_t(normal[axis] * 127);
      strip.vertices.push_back(vertex);
    }
    if (i == 0) continue;
    // The previous row starts at end - 8 and this one at end - 4. Each of the three gaps between
    // the edges gives two triangles, so nine samples make 5 rows, 20 vertices and 72 indices.
    const uint32_t end = uint32_t(strip.vertices.size());
    for (uint32_t edge = 0; edge + 1 < kEdges; edge++)
      for (uint32_t corner :
           {end - 8 + edge, end - 7 + edge, end - 4 + edge, end - 7 + edge, end - 3 + edge, end - 4 + edge})
        strip.indices.push_back(corner);
  }
  strip.parts.push_back({"", 0, uint32_t(strip.indices.size())});
  return strip;
}

Waterfall makeWaterfall(RiverProfile profile, float width, const Island& island, uint8_t colour) {
  findSides(profile, width);
  findHeights(profile, island);
  // The foot is the first sample whose water is within .12 of the last one's. The last sample
  // meets this itself, so the search ends inside the profile.
  size_t foot = 0;
  while (profile.heights[foot] > profile.heights.back() + .12f) foot++;
  Waterfall fall{profile.points[0], profile.points[foot], profile.across[foot], {}};
  fall.foot.y = profile.heights[foot] + .05f;
  ModelMesh& model = fall.model;
  model.near = model.far = makeStrip(profile, colour);
  model.bones.push_back({});
  model.low = model.high = Vector3(0);
  for (const ModelVertex& vertex : model.near.vertices) {
    const Vector3 position(vertex.position[0], vertex.position[1], vertex.position[2]);
    model.low = glm::min(model.low, position), model.high = glm::max(model.high, position);
  }
  model.anchors["spray"] = {fall.foot - fall.position};
  model.castsShadow = false, model.twoSided = true;
  return fall;
}

}  // namespace

std::vector<Waterfall> findWaterfalls(const Island& island, const Palette& palette) {
  const uint8_t colour = uint8_t(palette.Find("stream"));
  std::vector<Waterfall> falls;
  for (const Route& river : island.GetSource().rivers) {
    const std::vector<Vector3> points = followRiver(river, island);
    for (size_t i = 0; i + 1 < points.size(); i++) {
      // A fall begins where the ground drops by more than .12 within three samples, and i then
      // runs down to the end of the steep part.
      const size_t lip = i;
      while (i + 3 < points.size() && points[i].y - points[i + 3].y > kStep * 1.2f) i++;
      if (points[lip].y - points[i].y <= kMinDrop) continue;
      while (i + 1 < points.size() && isBelowRock(points, i, river.width, island)) i++;
      // With the lip at sample 10 and i at 22, samples 6 to 26 are taken, fewer if the route ends
      // sooner. The outer loop continues after i, so the next search starts below this fall.
      const auto from = points.begin() + long(lip - std::min(lip, kLevelSteps));
      const auto to = points.begin() + long(std::min(i + 1 + kLevelSteps, points.size()));
      falls.push_back(makeWaterfall({{from, to}, {}, {}}, river.width, island, colour));
    }
  }
  return falls;
}
