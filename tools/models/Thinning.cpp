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
      const float round = 2 * kPi * (float(i) + .5f * float(ring & 1)) / kRound;
      views.push_back({std::cos(height) * std::cos(round), std::sin(height), std::cos(height) * std::sin(round)});
    }
  }
  return views;
}

bool isSeen(const Corner* corners, const RayTree& tree, const std::vector<Vector3>& views, bool isTwoSided) {
  constexpr float kOut = .004f;  // so that a face does not hide itself
  constexpr float kFar = 100;
  const Vector3 middle = (corners[0].place + corners[1].place + corners[2].place) / 3.f;
  const Vector3 face = normalised(cross(corners[1].place - corners[0].place, corners[2].place - corners[0].place));
  for (auto& view : views) {
    const float facing = dot(view, face);
    if (facing < .02f && !isTwoSided) continue;
    const Vector3 out = face * (facing < 0 ? -kOut : kOut);
    if (tree.Cast(middle + out, view, kFar) >= kFar) return true;
    for (int k = 0; k < 3; k++)
      if (tree.Cast(corners[k].place * .9f + middle * .1f + out, view, kFar) >= kFar) return true;
  }
  return false;
}

}  // namespace

std::vector<bool> findSeen(const std::vector<Corner>& corners, float lowest, bool isTwoSided) {
  std::map<int, std::vector<Vector3>> parts;  // by bone
  for (auto& corner : corners) parts[corner.bone].push_back(corner.place);
  std::map<int, RayTree> trees;
  for (auto& [bone, places] : parts) trees.emplace(bone, places);
  const std::vector<Vector3> views = makeViews(lowest);
  std::vector<bool> seen;
  for (size_t i = 0; i < corners.size(); i += 3)
    seen.push_back(isSeen(&corners[i], trees.at(corners[i].bone), views, isTwoSided));
  return seen;
}

std::vector<Vector3> joinClose(const std::vector<Corner>& corners, float size) {
  std::map<std::array<int, 5>, Vector3> cells;
  std::vector<Vector3> places;
  for (auto& corner : corners) {
    const auto cell = [&](float v) { return int(std::floor(v / size)); };
    const Vector3 place = corner.place;
    const std::array key = {cell(place.x), cell(place.y), cell(place.z), int(corner.bone), int(corner.colour)};
    places.push_back(cells.try_emplace(key, place).first->second);
  }
  return places;
}
