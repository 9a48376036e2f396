/*
 * Finds needless triangles by casting rays from places on each one towards possible viewers, and
 * merges corners on a grid. A triangle counts as seen as soon as one ray gets away. Each bone has
 * its own ray tree, so parts never hide one another. Results keep the order of the input.
 */
#include "Thinning.h"

#include <array>
#include <cmath>
#include <map>

#include "RayTree.h"

namespace {

// Where people look from: rings of directions from the lowest up to straight above.
std::vector<Vector3> makeViews(float lowest) {
  constexpr int kRings = 3, kRound = 12;
  std::vector<Vector3> views = {kUp};
  for (int ring = 0; ring < kRings; ring++) {
    const float height = (lowest + (90 - lowest) * float(ring) / kRings) * kDegrees;
    for (int i = 0; i < kRound; i++) {
      // Every other ring is turned by half a step, 15 degrees, so that the views do not line up.
      const float round = 2 * kPi * (float(i) + .5f * float(ring & 1)) / kRound;
      views.push_back({std::cos(height) * std::cos(round), std::sin(height), std::cos(height) * std::sin(round)});
    }
  }
  return views;
}

// The middle of a triangle and its corners; of a large one also places between them, for a window may hide the one and
// the eaves the others.
std::vector<Vector3> spreadOver(const Corner* corners) {
  constexpr float kGap = .3f;  // units
  const Vector3 a = corners[0].place, b = corners[1].place, c = corners[2].place, middle = (a + b + c) / 3.f;
  // The root of twice the area stands for the size: legs of 1 at a right angle give 4 steps and 16
  // places, a tiny triangle its corners and middle.
  const int steps = 1 + int(std::sqrt(length(cross(b - a, c - a))) / kGap);
  std::vector<Vector3> places{middle};
  for (int i = 0; i <= steps; i++)
    for (int k = 0; i + k <= steps; k++)
      places.push_back(lerp(a + ((b - a) * float(i) + (c - a) * float(k)) / float(steps), middle, .1f));
  return places;
}

bool isSeen(const Corner* corners, const RayTree& tree, const std::vector<Vector3>& views, bool isTwoSided) {
  constexpr float kOut = .004f;  // so that a face does not hide itself
  constexpr float kFar = 100;
  const std::vector<Vector3> places = spreadOver(corners);
  const Vector3 face = normalised(cross(corners[1].place - corners[0].place, corners[2].place - corners[0].place));
  for (auto& view : views) {
    const float facing = dot(view, face);
    if (facing < .02f && !isTwoSided) continue;
    // Rays start on the viewer's side of the face, which for two-sided triangles can be its back.
    const Vector3 out = face * (facing < 0 ? -kOut : kOut);
    for (const Vector3& place : places)
      if (tree.Cast(place + out, view, kFar) >= kFar) return true;
  }
  return false;
}

}  // namespace

std::vector<bool> findSeen(const std::vector<Corner>& corners, float lowest, bool isTwoSided) {
  std::map<int, std::vector<Vector3>> parts;  // by bone
  // The three corners of a triangle must have the same bone, or the triples in these lists would
  // fall out of step.
  for (auto& corner : corners) parts[corner.bone].push_back(corner.place);
  std::map<int, RayTree> trees;
  for (auto& [bone, places] : parts) trees.emplace(bone, places);
  const std::vector<Vector3> fromAbove = makeViews(lowest);
  std::vector<Vector3> fromAllRound = fromAbove;
  for (const Vector3 view : fromAbove) fromAllRound.push_back(-view);
  std::vector<bool> seen;
  for (size_t i = 0; i < corners.size(); i += 3)
    seen.push_back(
        isSeen(&corners[i], trees.at(corners[i].bone), corners[i].bone ? fromAllRound : fromAbove, isTwoSided));
  return seen;
}

std::vector<Vector3> joinClose(const std::vector<Corner>& corners, float size) {
  std::map<std::array<int, 5>, Vector3> cells;
  std::vector<Vector3> places;
  for (auto& corner : corners) {
    const auto cell = [&](float v) { return int(std::floor(v / size)); };
    const Vector3 place = corner.place;
    // The first corner in a cell lends its place to the later ones. With size .1, corners at .12
    // and .19 join at .12, while .19 and .21 stay apart because a cell border lies between them.
    // Bone and colour in the key keep different parts and colours separate.
    const std::array key = {cell(place.x), cell(place.y), cell(place.z), int(corner.bone), int(corner.colour)};
    places.push_back(cells.try_emplace(key, place).first->second);
  }
  return places;
}
