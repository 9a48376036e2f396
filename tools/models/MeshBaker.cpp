/*
 * Bakes raw triangles into an indexed mesh whose light values are stored per vertex. Triangles are
 * sorted into groups that shade only themselves, and each group gets its own ray tree, its own
 * cache of measurements and one part of the output. Visibility, welding and simplification run
 * first and only decide which triangles are written and where their corners lie. Occlusion is
 * still measured against the full, unsimplified triangles. Each remaining corner is then measured
 * or looked up, packed into bytes and merged with an equal earlier vertex.
 */
#include "MeshBaker.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>
#include <string_view>
#include <unordered_map>

#include "MeshSimplifier.h"
#include "TriangleTree.h"
#include "TriangleVisibility.h"

namespace {

constexpr float kWeldDistance = .001f;  // units

// Both values run from 0 to 1, where 1 means that nothing is in the way.
struct Exposure {
  float shade = 0, sky = 0;
};

// Occlusion rays over a hemisphere, denser towards its pole.
constexpr int kDirections = 40, kSkyDirections = 6;
constexpr float kSky = 6;  // longer than any model is high, units
const std::array<Vector3, kDirections>& rayDirections() {
  static const auto all = [] {
    std::array<Vector3, kDirections> some;
    for (int i = 0; i < kDirections; i++) {
      // Taking the root of evenly spaced shares gives a cosine-weighted spread, so a plain average
      // of the rays is already weighted by their angle to the normal. The height falls from .99
      // for the first ray to .11 for the last.
      const float share = (float(i) + .5f) / kDirections, out = std::sqrt(share), round = float(i) * 2.399963f;
      some[size_t(i)] = {std::cos(round) * out, std::sqrt(1 - share), std::sin(round) * out};
    }
    return some;
  }();
  return all;
}

Exposure measureExposure(const RawVertex& vertex, const TriangleTree& tree, const BakeSettings& settings) {
  // The helper axis changes when the normal is nearly vertical, because its cross product with
  // `kUp` would vanish there.
  const Vector3 up = vertex.normal, side = normalised(cross(std::abs(up.y) < .9f ? kUp : kRight, up)),
                back = cross(up, side);
  Exposure exposure;
  for (auto& direction : rayDirections()) {
    const Vector3 to = side * direction.x + up * direction.y + back * direction.z;
    const float free = tree.Cast(vertex.probe, to, settings.reach), share = free / settings.reach;
    // A hit counts by the square of its distance, so one at half the reach leaves .75 * .25 = .19
    // open.
    float open = free >= settings.reach ? 1 : .75f * share * share;
    const float toGround = to.y < -.01f ? -vertex.probe.y / to.y : 1e9f;
    // The ground is the plane y = 0 and darkens less than geometry does: straight down from .8
    // units with a reach of 1.6 gives .45 + .4 * .5 = .65.
    if (settings.hasGround && toGround < free) open = .45f + .4f * toGround / settings.reach;
    exposure.shade += open;
  }
  exposure.shade /= kDirections;
  for (int i = 0; i < kSkyDirections; i++) {
    // The first ray goes straight up and the other five lean about 19 degrees around it, whatever
    // the vertex normal is.
    const float out = i ? .35f : 0, round = float(i) * 1.05f;
    const Vector3 to = normalised(Vector3(std::cos(round) * out, 1, std::sin(round) * out));
    if (tree.Cast(vertex.probe + Vector3(0, .01f, 0), to, kSky) >= kSky) exposure.sky += 1.f / kSkyDirections;
  }
  return exposure;
}

// Vertices with almost the same position and normal share one measurement.
uint64_t exposureKeyOf(const RawVertex& vertex, int group) {
  // Cells are .005 units wide. The offset keeps negative coordinates positive, and 16 bits cover
  // about -164 to 164 units before they wrap.
  const auto cell = [](float v) { return uint64_t(int(std::floor(v * 200)) + 32768) & 0xffff; };
  const Vector3 n = vertex.normal * 3.f + 3.f;
  // Each component falls into steps 0 to 6, so the number is at most 342 and fits into the 16 bits
  // above the three cells.
  const uint64_t facing = uint64_t(int(n.x) * 49 + int(n.y) * 7 + int(n.z));
  return (cell(vertex.probe.x) | cell(vertex.probe.y) << 16 | cell(vertex.probe.z) << 32 | facing << 48) ^
         uint64_t(group) * 0x9E3779B97F4A7C15ull;
}

ModelVertex pack(const RawVertex& raw, Vector3 position, const Exposure& exposure, const BakeSettings& settings) {
  const auto byte = [](float v) { return uint8_t(clamp01(v) * 255); };
  ModelVertex vertex{};
  for (int k = 0; k < 3; k++) {
    vertex.position[k] = position[k];
    vertex.normal[k] = int8_t(std::round(std::clamp(raw.normal[k], -1.f, 1.f) * 127));
  }
  vertex.sway = int8_t(std::round(clamp01(raw.sway) * 127));
  vertex.colour = raw.colour;
  vertex.shade = byte(std::max(settings.minimum, exposure.shade));
  // Tone is signed, so 0 is stored as the middle value 127.
  vertex.tone = byte(.5f + raw.tone);
  vertex.skyVisibility = byte(exposure.sky * raw.snow * (1 - settings.swept));
  vertex.bone = raw.bone;
  return vertex;
}

// Builds an indexed mesh in which equal vertices are stored once.
class IndexedMeshWriter {
 public:
  explicit IndexedMeshWriter(size_t count) { m_detail.vertices.reserve(count); }  // keeps the string views valid

  void BeginPart(const std::string& name) { m_detail.parts.push_back({name, uint32_t(m_detail.indices.size()), 0}); }
  void Add(const ModelVertex& vertex) {
    m_detail.vertices.push_back(vertex);
    const std::string_view bytes(reinterpret_cast<const char*>(&m_detail.vertices.back()), sizeof vertex);
    // The key is a view of the vertex just stored, so it must be pushed before the lookup. A
    // duplicate adds no key and can be popped again.
    const auto [known, isNew] = m_known.try_emplace(bytes, uint32_t(m_detail.vertices.size() - 1));
    if (!isNew) m_detail.vertices.pop_back();
    m_detail.indices.push_back(known->second);
    m_detail.parts.back().indexCount++;
  }
  ModelMesh::Detail Take() {
    // This may move the vertices and leave the keys dangling, so nothing may be added afterwards.
    m_detail.vertices.shrink_to_fit();
    return std::move(m_detail);
  }

 private:
  ModelMesh::Detail m_detail;
  std::unordered_map<std::string_view, uint32_t> m_known;
};

}  // namespace

ModelMesh::Detail bakeMesh(const std::vector<RawVertex>& vertices, const std::vector<ModelBone>& bones,
                           const BakeSettings& settings) {
  // Props only occlude themselves, because animation moves them away from their rest pose.
  const auto groupOf = [&](const RawVertex& vertex) {
    return isPropBone(bones[vertex.bone].name) ? int(vertex.bone) : 0;
  };
  std::map<int, std::vector<size_t>> groups;  // by prop bone: the first vertex of each triangle
  // Creates the group of everything that is no prop even if it stays empty, so it is always the
  // first part.
  groups[0];
  for (size_t i = 0; i < vertices.size(); i += 3) groups[groupOf(vertices[i])].push_back(i);

  const std::vector<bool> isVisible = settings.keepsAll
                                          ? std::vector<bool>(vertices.size() / 3, true)
                                          : findVisibleTriangles(vertices, settings.lowestView, settings.isTwoSided);
  // Welding comes before simplification, which only joins corners whose positions are exactly
  // equal.
  std::vector<Vector3> positions = weldPositions(vertices, kWeldDistance);
  if (settings.roughness > 0) simplifyMesh(vertices, isVisible, settings.roughness, positions);
  IndexedMeshWriter writer(vertices.size());
  for (auto& [group, triangles] : groups) {
    // Hidden triangles are included, since they still block rays.
    std::vector<Vector3> all;
    for (size_t i : triangles)
      for (size_t k = i; k < i + 3; k++) all.push_back(vertices[k].position);
    const TriangleTree tree(all);
    std::unordered_map<uint64_t, Exposure> known;
    writer.BeginPart(group ? bones[size_t(group)].name : "");
    for (size_t i : triangles) {
      if (!isVisible[i / 3]) continue;
      // Welding or a collapse can leave two corners on one point, and such a triangle has no area.
      if (positions[i] == positions[i + 1] || positions[i + 1] == positions[i + 2] || positions[i + 2] == positions[i])
        continue;
      for (size_t k = i; k < i + 3; k++) {
        const auto [exposure, isNew] = known.try_emplace(exposureKeyOf(vertices[k], group));
        if (isNew) exposure->second = measureExposure(vertices[k], tree, settings);
        writer.Add(pack(vertices[k], positions[k], exposure->second, settings));
      }
    }
  }
  return writer.Take();
}
