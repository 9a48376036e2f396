#include "ShadowBody.h"

#include <algorithm>
#include <cmath>

namespace {

struct Box {
  // Starts inside out, so the first vertex sets both ends. A bone without vertices keeps a hugely
  // negative size and is dropped by the test against kSmallest.
  Vector3 low{1e9f}, high{-1e9f};
};

// Adds one solid after the other to the end of a mesh.
class RoughSolids {
 public:
  explicit RoughSolids(ModelMesh::Detail& detail) : m_detail(detail) {}

  // Two rings between two poles: a head.
  void AddBall(const Box& box, uint8_t bone) {
    constexpr int kSides = 6;
    // Slightly more than half the size, as a ball with six sides cuts inside the round form.
    const Vector3 middle = (box.low + box.high) * .5f, radius = (box.high - box.low) * .52f;
    const uint32_t first = Begin();
    Add(middle + Vector3(0, radius.y, 0), bone);
    Add(middle - Vector3(0, radius.y, 0), bone);
    for (float height : {.5f, -.5f})
      for (int i = 0; i < kSides; i++) {
        const float round = 2 * kPi * float(i) / kSides;
        Add(middle + radius * Vector3(std::cos(round) * .9f, height, std::sin(round) * .9f), bone);
      }
    for (uint32_t i = 0; i < kSides; i++) {
      const uint32_t a = 2 + i, b = 2 + (i + 1) % kSides;
      // Vertex 0 is the upper pole, 1 the lower, 2 to 7 the upper ring and 8 to 13 the lower. Each
      // side gets four triangles, 24 in all.
      AddTriangles(first, {0, a, b, 1, a + kSides, b + kSides, a, b, a + kSides, b, b + kSides, a + kSides});
    }
  }

  // The sides of a box along its longest way: a limb. Its ends lie in what it hangs on.
  void AddBar(const Box& box, uint8_t bone) {
    const Vector3 size = box.high - box.low;
    const int along = size.x > size.y && size.x > size.z ? 0
                      : size.y > size.z                  ? 1
                                                         : 2,
              p = (along + 1) % 3, q = (along + 2) % 3;
    const uint32_t first = Begin();
    for (int end = 0; end < 2; end++)
      for (int corner = 0; corner < 4; corner++) {
        Vector3 place;
        place[along] = end ? box.high[along] : box.low[along];
        // Corners 0 to 3 go round the end in order, so the next one is always a neighbour; the far
        // end repeats them as 4 to 7.
        place[p] = corner == 1 || corner == 2 ? box.high[p] : box.low[p];
        place[q] = corner >= 2 ? box.high[q] : box.low[q];
        Add(place, bone);
      }
    for (uint32_t i = 0; i < 4; i++) AddTriangles(first, {i, (i + 1) % 4, i + 4, (i + 1) % 4, (i + 1) % 4 + 4, i + 4});
  }

 private:
  uint32_t Begin() const { return uint32_t(m_detail.vertices.size()); }
  void Add(Vector3 place, uint8_t bone) {
    ModelVertex& vertex = m_detail.vertices.emplace_back();
    for (int axis = 0; axis < 3; axis++) vertex.position[axis] = place[axis];
    vertex.bone = bone;
  }
  void AddTriangles(uint32_t first, std::initializer_list<uint32_t> corners) {
    for (uint32_t corner : corners) m_detail.indices.push_back(first + corner);
  }

  ModelMesh::Detail& m_detail;
};

}  // namespace

void addShadowBody(ModelMesh& mesh) {
  ModelMesh::Detail& far = mesh.far;
  std::vector<Box> boxes(mesh.bones.size());
  for (auto& vertex : far.vertices) {
    const Vector3 place(vertex.position[0], vertex.position[1], vertex.position[2]);
    Box& box = boxes[vertex.bone];
    box.low = min(box.low, place), box.high = max(box.high, place);
  }

  constexpr float kSmallest = .12f;
  const uint32_t first = uint32_t(far.indices.size());
  RoughSolids solids(far);
  for (size_t bone = 0; bone < boxes.size(); bone++) {
    const Vector3 size = boxes[bone].high - boxes[bone].low;
    if (isHeldThing(mesh.bones[bone].name) || std::max({size.x, size.y, size.z}) < kSmallest) continue;
    // A box .3 by .2 wide has a ratio of .67 and an area of .06 and becomes a ball. One .15 by .15
    // has only .0225 and becomes a bar.
    const bool isRound = std::min(size.x, size.z) > .3f * std::max(size.x, size.z) && size.x * size.z > .04f;
    isRound ? solids.AddBall(boxes[bone], uint8_t(bone)) : solids.AddBar(boxes[bone], uint8_t(bone));
  }
  far.parts.push_back({"shadow", first, uint32_t(far.indices.size()) - first});
}
