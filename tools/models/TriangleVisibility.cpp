/*
 * Casts rays from sample points on each triangle against a tree holding only the triangles of the
 * same bone, and calls the triangle visible as soon as one ray gets away. The vertices are first
 * sorted by bone, then a tree is built for each bone, and finally the triangles are tested in
 * their original order. Welding is separate from this and snaps positions together by means of a
 * grid.
 */
#include "TriangleVisibility.h"

#include <array>
#include <cmath>
#include <map>

#include "TriangleTree.h"

namespace {

// Directions towards the camera: straight up, and rings down to the lowest angle above the horizon.
std::vector<Vector3> makeViewDirections(float lowest) {
  constexpr int kRings = 3, kRound = 12;
  std::vector<Vector3> views = {kUp};
  for (int ring = 0; ring < kRings; ring++) {
    // The rings never reach 90 degrees, which kUp already covers. With `lowest` at 30 they lie at
    // 30, 50 and 70 degrees.
    const float height = (lowest + (90 - lowest) * float(ring) / kRings) * kDegrees;
    for (int i = 0; i < kRound; i++) {
      // Odd rings are turned by half a step, here 15 degrees, so that their directions fall
      // between those of the neighbouring rings.
      const float round = 2 * kPi * (float(i) + .5f * float(ring & 1)) / kRound;
      views.push_back({std::cos(height) * std::cos(round), std::sin(height), std::cos(height) * std::sin(round)});
    }
  }
  return views;
}

// The points at which a triangle is tested. Large triangles need many, because they may be visible only in part.
std::vector<Vector3> samplePointsOf(const RawVertex* corners) {
  constexpr float kSpacing = .3f;  // units
  const Vector3 a = corners[0].position, b = corners[1].position, c = corners[2].position, middle = (a + b + c) / 3.f;
  // The root of the cross product is a typical edge length. A right triangle with two sides of 1
  // gives int(3.33) + 1 = 4 steps, so 15 grid points and the middle.
  const int steps = 1 + int(std::sqrt(length(cross(b - a, c - a))) / kSpacing);
  // The grid points are pulled a tenth of the way to the middle, so that none lies exactly on an
  // edge shared with a neighbour.
  std::vector<Vector3> positions{middle};
  for (int i = 0; i <= steps; i++)
    for (int k = 0; i + k <= steps; k++)
      positions.push_back(lerp(a + ((b - a) * float(i) + (c - a) * float(k)) / float(steps), middle, .1f));
  return positions;
}

bool isVisible(const RawVertex* corners, const TriangleTree& tree, const std::vector<Vector3>& views, bool isTwoSided) {
  constexpr float kOffset = .004f;  // keeps a triangle from occluding itself
  constexpr float kFar = 100;
  const std::vector<Vector3> positions = samplePointsOf(corners);
  const Vector3 face =
      normalised(cross(corners[1].position - corners[0].position, corners[2].position - corners[0].position));
  for (auto& view : views) {
    const float facing = dot(view, face);
    if (facing < .02f && !isTwoSided) continue;
    // Rays start on the side that the view looks at, which for two-sided triangles may be the
    // back.
    const Vector3 out = face * (facing < 0 ? -kOffset : kOffset);
    for (const Vector3& position : positions)
      if (tree.Cast(position + out, view, kFar) >= kFar) return true;
  }
  return false;
}

}  // namespace

std::vector<bool> findVisibleTriangles(const std::vector<RawVertex>& vertices, float lowest, bool isTwoSided) {
  std::map<int, std::vector<Vector3>> parts;  // by bone
  // All corners of a triangle must have the same bone. Otherwise the lists would no longer hold
  // three successive positions per triangle.
  for (auto& vertex : vertices) parts[vertex.bone].push_back(vertex.position);
  std::map<int, TriangleTree> trees;
  for (auto& [bone, positions] : parts) trees.emplace(bone, positions);
  const std::vector<Vector3> directionsFromAbove = makeViewDirections(lowest);
  std::vector<Vector3> allDirections = directionsFromAbove;
  // Bone 0 is tested only from above; the others also get the opposite directions.
  for (const Vector3 view : directionsFromAbove) allDirections.push_back(-view);
  std::vector<bool> result;
  for (size_t i = 0; i < vertices.size(); i += 3)
    result.push_back(isVisible(&vertices[i], trees.at(vertices[i].bone),
                               vertices[i].bone ? allDirections : directionsFromAbove, isTwoSided));
  return result;
}

std::vector<Vector3> weldPositions(const std::vector<RawVertex>& vertices, float size) {
  std::map<std::array<int, 5>, Vector3> cells;
  std::vector<Vector3> positions;
  for (auto& vertex : vertices) {
    const auto cell = [&](float v) { return int(std::floor(v / size)); };
    const Vector3 position = vertex.position;
    // Rounding down keeps cells equally large around zero; a plain cast would put -.5 and .5 into
    // the same cell.
    const std::array key = {cell(position.x), cell(position.y), cell(position.z), int(vertex.bone), int(vertex.colour)};
    // The first vertex in a cell sets the position for all later ones. There is one result per
    // vertex, in the same order.
    positions.push_back(cells.try_emplace(key, position).first->second);
  }
  return positions;
}
