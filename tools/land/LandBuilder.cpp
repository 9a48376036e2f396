/*
 * Writes the terrain and the clouds over closed land into a land file. LandMeshWriter sorts the
 * triangles into square patches and, within these, into parts, then emits indexed vertices with
 * averaged normals. The file's ground map must be filled before addLand, because it decides which
 * triangles belong to streams. addClosedLand needs only the island, and covers the outlines with
 * randomly placed domes.
 */
#include "LandBuilder.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>

#include "Curves.h"
#include "engine/base/Noise.h"

namespace {

constexpr float kPatchSide = 8;          // units
constexpr float kInvisibleDepth = 3.4f;  // units off the shore; beyond this the sea bed is invisible

// ---- the terrain ----

class LandMeshWriter {
 public:
  LandMeshWriter(const Island& island, LandFile& file) : m_island(island), m_file(file) {
    // Sums the normals around each corner before anything is written, since a vertex needs the
    // normals of triangles that come later. Positions must match exactly to be smoothed together.
    for (const TerrainTriangle& triangle : island.GetTriangles())
      if (IsSmooth(triangle))
        for (const Vector3& corner : triangle.corners) m_normals[Key(corner)] += triangle.normal;
  }

  void Build() {
    std::map<std::pair<int, int>, Parts> squares;  // by z, then x
    std::vector<const TerrainTriangle*> neverVisible;
    for (const TerrainTriangle& triangle : m_island.GetTriangles()) {
      const Vector3 middle = (triangle.corners[0] + triangle.corners[1] + triangle.corners[2]) / 3.f;
      // Rounds down, so that squares on both sides of 0 stay apart: -.5 / 8 falls in square -1,
      // not 0.
      const std::pair square(int(std::floor(middle.z / kPatchSide)), int(std::floor(middle.x / kPatchSide)));
      if (IsNeverVisible(triangle))
        neverVisible.push_back(&triangle);
      else
        squares[square][FindPart(triangle)].push_back(&triangle);
    }
    // Creates the patches in map order, the order in which the loop below steps through them.
    for (const auto& [square, parts] : squares) AddPatch(parts);
    // Sorted by part, so that neighbouring patches can be drawn with one call.
    for (size_t part = 0; part < LandFile::eLandParts; part++) {
      // Pairs the first patch with the first square, which relies on the file having no patches
      // before Build.
      auto patch = m_file.landPatches.begin();
      for (const auto& [square, parts] : squares) {
        (patch++)->parts[part] = {uint32_t(m_file.indices.size()), uint32_t(parts[part].size() * 3)};
        for (const TerrainTriangle* triangle : parts[part]) AddTriangle(*triangle);
      }
    }
    // These go last and belong to no patch, so they are in the file without being drawn with a
    // patch.
    for (const TerrainTriangle* triangle : neverVisible) AddTriangle(*triangle);
  }

 private:
  using Parts = std::array<std::vector<const TerrainTriangle*>, LandFile::eLandParts>;
  using Corner = std::array<float, 3>;
  static Corner Key(const Vector3& position) { return {position.x, position.y, position.z}; }
  // Sand is smoothed at any slope, other ground only up to about 45 degrees, so that cliffs keep
  // hard edges.
  static bool IsSmooth(const TerrainTriangle& triangle) {
    return triangle.isSmooth &&
           (triangle.cover == LandFile::eSand || triangle.normal.y > .7f * glm::length(triangle.normal));
  }

  bool IsNeverVisible(const TerrainTriangle& triangle) const {
    // One corner near the shore is enough to keep a triangle in a patch.
    return std::all_of(triangle.corners, triangle.corners + 3,
                       [&](const Vector3& corner) { return m_island.Shore(corner.x, corner.z) < -kInvisibleDepth; });
  }

  LandFile::LandPart FindPart(const TerrainTriangle& triangle) const {
    const auto& [a, b, c] = triangle.corners;
    if (triangle.cover == LandFile::eRock || triangle.normal.y < .6f * glm::length(triangle.normal))
      return LandFile::eCliff;
    // Samples the whole triangle, because a narrow stream can pass between its corners. If the
    // longer of the two sides is 1 unit, this gives 4 steps of .25.
    const int steps = 1 + int(std::max(distance(a, b), distance(a, c)) / .3f);
    for (int i = 0; i <= steps; i++)
      for (int j = 0; i + j <= steps; j++) {
        const Vector3 position = a + (b - a) * (float(i) / float(steps)) + (c - a) * (float(j) / float(steps));
        // The ground map stores .55 at the edge of a stream, so this includes a thin strip beyond
        // it.
        if (position.y > 0 && m_file.map.At(GroundMap::eStream, position.x, position.z) > .54f)
          return LandFile::eStream;
      }
    return LandFile::eMeadow;
  }

  void AddPatch(const Parts& parts) {
    Vector3 low(1e9f), high(-1e9f);
    for (const auto& triangles : parts)
      for (const TerrainTriangle* triangle : triangles)
        for (const Vector3& corner : triangle->corners) low = glm::min(low, corner), high = glm::max(high, corner);
    // Stores the middle and half the size of the bounding box. Build fills in the index ranges
    // afterwards.
    m_file.landPatches.push_back({(low + high) * .5f, (high - low) * .5f, {}});
  }

  void AddTriangle(const TerrainTriangle& triangle) {
    for (int i = 0; i < 3; i++) {
      const Vector3& corner = triangle.corners[i];
      // The lookup finds an entry, because the constructor added the corners of the same smooth
      // triangles.
      Vector3 normal = normalised(IsSmooth(triangle) ? m_normals[Key(corner)] : triangle.normal);
      if (triangle.cover == LandFile::eGrass && triangle.isSmooth)
        normal = normalised(normal + kUp);  // softens the shading of meadows
      LandFile::Vertex vertex{};
      for (int axis = 0; axis < 3; axis++) {
        vertex.position[axis] = corner[axis];
        // A component from -1 to 1 becomes -127 to 127, which fits a signed byte.
        vertex.normal[axis] = int8_t(normal[axis] * 127);
      }
      vertex.cover = triangle.cover;
      vertex.colour = triangle.colour;
      // A tone of 0 lands in the middle, at 127.
      vertex.tone = uint8_t(clamp01(.5f + triangle.tone) * 255);
      vertex.skyVisibility = uint8_t(clamp01(triangle.skyVisibility[i]) * 255);
      std::array<char, sizeof vertex> bytes;
      std::memcpy(bytes.data(), &vertex, sizeof vertex);
      // Reuses a vertex whose bytes are all equal, even from another patch. A difference in any
      // field, such as cover or tone, keeps corners at the same position separate.
      const auto [known, isNew] = m_known.try_emplace(bytes, uint32_t(m_file.vertices.size()));
      if (isNew) m_file.vertices.push_back(vertex);
      m_file.indices.push_back(known->second);
    }
    // One entry per triangle, in the order of the indices. Both must be written together.
    m_file.buildable.push_back(triangle.isBuildable);
  }

  const Island& m_island;
  LandFile& m_file;
  std::map<Corner, Vector3> m_normals;
  std::map<std::array<char, sizeof(LandFile::Vertex)>, uint32_t> m_known;
};

// ---- the clouds ----

// Fills an outline with cloud domes, small ones at its border and large ones inside. They extend beyond it by half a
// unit at most, and are low enough for treetops to show.
std::vector<LandFile::Dome> fillWithDomes(const std::vector<Vector2>& outline, const Island& island, uint32_t number) {
  // Needs at least one point; readClosed guarantees three.
  Vector2 low = outline[0], high = low;
  for (const Vector2& point : outline) low = glm::min(low, point), high = glm::max(high, point);
  // Three tries per square unit of the bounding box: 240 for 10 by 8 units. The first 80 use full
  // sizes, the others .7 of that to fill gaps.
  const int tries = int((high.x - low.x) * (high.y - low.y) * 3);
  std::vector<LandFile::Dome> domes;
  // The seed depends on the place of the area in the source, so reordering areas changes their
  // clouds.
  RandomSequence random(number * 31 + 7);
  for (int i = 0; i < tries; i++) {
    const float x = random.Between(low.x, high.x), z = random.Between(low.y, high.y);
    const Vector2 position(x, z);
    const float inside = distanceToLine(outline, true, position) * (isInside(outline, position) ? 1.f : -1.f);
    // The noise makes the border uneven by shifting the limit on the radius.
    const float rim = inside + .8f - 1.5f * valueNoise(x * .3f, z * .3f, 5);
    const float radius = std::min(random.Between(2.4f, 4.4f) * (i < tries / 3 ? 1 : .7f), rim);
    const auto isClose = [&](const LandFile::Dome& dome) {
      // Domes may overlap, but not too much: two with a radius of 3 must be more than 3.12 apart.
      return distance(position, {dome.position.x, dome.position.z}) <= .52f * (radius + dome.radius);
    };
    if (radius < .8f || std::any_of(domes.begin(), domes.end(), isClose)) continue;
    // Domes at the foot of a cliff are raised, so that they cover the cliff too.
    float ground = std::max(island.Height(x, z), 0.f);
    // Looks one radius away in four directions. Beside a cliff that rises to 3, the ground counts
    // as 2.
    for (const Vector2 aside : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1)})
      ground = std::max(ground, island.Height(x + aside.x * radius, z + aside.y * radius) - 1);
    domes.push_back(
        {{x, ground - .25f, z}, radius, .62f * radius + .35f, random.Between(0, 2 * kPi), lerp(.7f, 1, rim / 4)});
  }
  return domes;
}

// The median height of the dry land inside an outline.
float medianHeight(const std::vector<Vector2>& outline, const Island& island) {
  // The first 0 keeps the list from being empty, so an outline without dry land gives 0.
  std::vector<float> heights{0};
  for (float z = LandFile::kCorner.y; z < LandFile::kCorner.y + LandFile::kSide; z++)
    for (float x = LandFile::kCorner.x; x < LandFile::kCorner.x + LandFile::kSide; x++)
      if (const float height = island.Height(x, z); height > 0 && isInside(outline, {x, z})) heights.push_back(height);
  // With an even count this is the upper of the two middle values: 4 for 0, 2, 4, 6.
  const auto middle = heights.begin() + long(heights.size() / 2);
  // Puts only the middle element in its sorted place, which is cheaper than a full sort.
  std::nth_element(heights.begin(), middle, heights.end());
  return *middle;
}

}  // namespace

void addLand(const Island& island, LandFile& file) { LandMeshWriter(island, file).Build(); }

void addClosedLand(const Island& island, LandFile& file) {
  uint32_t number = 0;
  for (const ClosedLand& closed : island.GetSource().closed)
    file.lockedAreas.push_back({closed.name, closed.level, closed.outline, medianHeight(closed.outline, island),
                                triangulateCurve(closed.outline), fillWithDomes(closed.outline, island, number++)});
}
