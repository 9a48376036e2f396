/*
 * Bakes light into the corners of a model and packs them into an indexed mesh. shadeAndJoin sorts
 * the triangles into the body and the held things, finds which can be seen, and welds and
 * simplifies their places. For each group it then builds a ray tree, measures light at the probes
 * with lightAt, and hands packed vertices to Joiner. Light and normals come from the corners as
 * they were made; only the stored positions come from the simplified places.
 */
#include "Shading.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <map>
#include <string_view>
#include <unordered_map>

#include "RayTree.h"
#include "Simplifying.h"
#include "Thinning.h"

namespace {

constexpr float kSamePlace = .001f;  // units

struct Light {
  float shade = 0, sky = 0;
};

// Over a half ball, most of them near its pole.
constexpr int kDirections = 40, kSkyDirections = 6;
constexpr float kSky = 6;  // nothing of a model is higher above another part of it
const std::array<Vector3, kDirections>& directions() {
  static const auto all = [] {
    std::array<Vector3, kDirections> some;
    for (int i = 0; i < kDirections; i++) {
      // Height is the root of 1 - share, so directions crowd at the pole in proportion to their
      // cosine, and lightAt can take a plain mean. Each is turned about 137.5 degrees further than
      // the last, which spreads them without rows.
      const float share = (float(i) + .5f) / kDirections, out = std::sqrt(share), round = float(i) * 2.399963f;
      some[size_t(i)] = {std::cos(round) * out, std::sqrt(1 - share), std::sin(round) * out};
    }
    return some;
  }();
  return all;
}

Light lightAt(const Corner& corner, const RayTree& tree, const Shading& shading) {
  const Vector3 up = corner.normal, side = normalised(cross(std::abs(up.y) < .9f ? kUp : kRight, up)),
                back = cross(up, side);
  Light light;
  for (auto& direction : directions()) {
    const Vector3 to = side * direction.x + up * direction.y + back * direction.z;
    const float way = tree.Cast(corner.probe, to, shading.reach), share = way / shading.reach;
    // A hit at half the reach leaves .75 * .25 = .19 open, one just short of the full reach nearly
    // .75.
    float open = way >= shading.reach ? 1 : .75f * share * share;
    const float toGround = to.y < -.01f ? -corner.probe.y / to.y : 1e9f;
    // The ground is the plane y = 0 and not part of the tree. Where a ray meets it before anything
    // else, it counts as partly open: .45 close by, .65 at half the reach.
    if (shading.hasGround && toGround < way) open = .45f + .4f * toGround / shading.reach;
    light.shade += open;
  }
  light.shade /= kDirections;
  // One ray goes straight up and five lean about 19 degrees, so the open sky comes in sixths.
  for (int i = 0; i < kSkyDirections; i++) {
    const float out = i ? .35f : 0, round = float(i) * 1.05f;
    const Vector3 to = normalised(Vector3(std::cos(round) * out, 1, std::sin(round) * out));
    if (tree.Cast(corner.probe + Vector3(0, .01f, 0), to, kSky) >= kSky) light.sky += 1.f / kSkyDirections;
  }
  return light;
}

// Corners that are almost the same share their light.
uint64_t placeOf(const Corner& corner, int group) {
  // Cells are .005 units wide. The offset keeps negative places positive: -1 becomes 32568.
  // Sixteen bits hold about 163 units to either side before cells repeat.
  const auto cell = [](float v) { return uint64_t(int(std::floor(v * 200)) + 32768) & 0xffff; };
  const Vector3 n = corner.normal * 3.f + 3.f;
  const uint64_t facing = uint64_t(int(n.x) * 49 + int(n.y) * 7 + int(n.z));
  return (cell(corner.probe.x) | cell(corner.probe.y) << 16 | cell(corner.probe.z) << 32 | facing << 48) ^
         uint64_t(group) * 0x9E3779B97F4A7C15ull;
}

ModelVertex pack(const Corner& corner, Vector3 place, const Light& light, const Shading& shading) {
  const auto byte = [](float v) { return uint8_t(clamp01(v) * 255); };
  ModelVertex vertex{};
  for (int k = 0; k < 3; k++) {
    vertex.position[k] = place[k];
    vertex.normal[k] = int8_t(std::round(std::clamp(corner.normal[k], -1.f, 1.f) * 127));
  }
  vertex.sway = byte(corner.sway);
  vertex.colour = corner.colour;
  vertex.shade = byte(std::max(shading.least, light.shade));
  // Tone is stored around the middle of the byte, so only -.5 to .5 survives the clamp.
  vertex.tone = byte(.5f + corner.tone);
  vertex.openSky = byte(light.sky * corner.snow * (1 - shading.swept));
  vertex.bone = corner.bone;
  return vertex;
}

// Adds triangles to a mesh and gives equal corners one vertex.
class Joiner {
 public:
  // The map's keys point into the vertices, so these must not move. There is at most one vertex
  // for each corner, and reserving that many rules out growth.
  explicit Joiner(size_t corners) { m_detail.vertices.reserve(corners); }  // the views stay valid

  void BeginPart(const std::string& name) { m_detail.parts.push_back({name, uint32_t(m_detail.indices.size()), 0}); }
  void Add(const ModelVertex& vertex) {
    m_detail.vertices.push_back(vertex);
    // The view has to show the stored copy and not the argument, because a new key outlives this
    // call. A vertex already known is taken off again, and the map keeps its older key.
    const std::string_view bytes(reinterpret_cast<const char*>(&m_detail.vertices.back()), sizeof vertex);
    const auto [known, isNew] = m_known.try_emplace(bytes, uint32_t(m_detail.vertices.size() - 1));
    if (!isNew) m_detail.vertices.pop_back();
    m_detail.indices.push_back(known->second);
    m_detail.parts.back().indexCount++;
  }
  // Shrinking may move the vertices and leave the keys pointing nowhere, so nothing can be added
  // afterwards.
  ModelMesh::Detail Take() {
    m_detail.vertices.shrink_to_fit();
    return std::move(m_detail);
  }

 private:
  ModelMesh::Detail m_detail;
  std::unordered_map<std::string_view, uint32_t> m_known;
};

}  // namespace

ModelMesh::Detail shadeAndJoin(const std::vector<Corner>& corners, const std::vector<ModelBone>& bones,
                               const Shading& shading) {
  // Held things are shaded by themselves alone: they are not where the pose at rest has them.
  const auto groupOf = [&](const Corner& corner) { return isPropBone(bones[corner.bone].name) ? int(corner.bone) : 0; };
  std::map<int, std::vector<size_t>> groups;  // first corners of the triangles of each
  // Makes the body's group even if it stays empty, so that the nameless part exists and comes
  // first.
  groups[0];
  for (size_t i = 0; i < corners.size(); i += 3) groups[groupOf(corners[i])].push_back(i);

  const std::vector<bool> isSeen = shading.keepsAll ? std::vector<bool>(corners.size() / 3, true)
                                                    : findSeen(corners, shading.lowestView, shading.isTwoSided);
  std::vector<Vector3> places = joinClose(corners, kSamePlace);
  if (shading.roughness > 0) simplify(corners, isSeen, shading.roughness, places);
  Joiner joiner(corners.size());
  for (auto& [group, triangles] : groups) {
    std::vector<Vector3> all;
    // Unseen triangles go into the tree as well, since they still shade the others.
    for (size_t i : triangles)
      for (size_t k = i; k < i + 3; k++) all.push_back(corners[k].place);
    const RayTree tree(all);
    std::unordered_map<uint64_t, Light> known;
    joiner.BeginPart(group ? bones[size_t(group)].name : "");
    for (size_t i : triangles) {
      if (!isSeen[i / 3]) continue;
      // Welding or simplifying may have drawn two corners to one place, which leaves no area.
      if (places[i] == places[i + 1] || places[i + 1] == places[i + 2] || places[i + 2] == places[i]) continue;
      for (size_t k = i; k < i + 3; k++) {
        const auto [light, isNew] = known.try_emplace(placeOf(corners[k], group));
        if (isNew) light->second = lightAt(corners[k], tree, shading);
        joiner.Add(pack(corners[k], places[k], light->second, shading));
      }
    }
  }
  return joiner.Take();
}
