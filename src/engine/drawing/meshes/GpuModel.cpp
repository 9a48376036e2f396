/*
 * Uploads the near and far detail of a model to GPU buffers and sorts their triangles so that each
 * kind can be drawn as one contiguous index range. Upload works on a copy of the indices: it takes
 * the ranges of the parts, splits water off the solid range, then splits the rest by bone, and
 * only then fills the buffers. The glow sprites come from the same triangles, found once on the
 * CPU.
 */
#include "engine/drawing/meshes/GpuModel.h"

#include <algorithm>
#include <cstddef>

#include "engine/base/Palette.h"

namespace {

constexpr int kSummer = 1;

constexpr Graphics::Attribute kVertexAttributes[] = {{0, 3, Graphics::eFloat, offsetof(ModelVertex, position)},
                                                     {1, 4, Graphics::eSnorm8, offsetof(ModelVertex, normal)},
                                                     {3, 4, Graphics::eUnorm8, offsetof(ModelVertex, colour)},
                                                     {4, 1, Graphics::eByte, offsetof(ModelVertex, bone)}};
// Bytes 0 to 47 hold the three rows, 48 to 59 tone, phase and warmth, and 60 to 63 the tint, which
// adds up to the 64 bytes that Instance asserts. The locations must differ from those of the
// vertex attributes, since both feed one vertex array.
constexpr Graphics::Attribute kInstanceAttributes[] = {{5, 4, Graphics::eFloat, 0},
                                                       {6, 4, Graphics::eFloat, 16},
                                                       {7, 4, Graphics::eFloat, 32},
                                                       {8, 3, Graphics::eFloat, offsetof(GpuModel::Instance, tone)},
                                                       {9, 4, Graphics::eUnorm8, offsetof(GpuModel::Instance, tint)}};

Vector3 positionOf(const ModelVertex& vertex) { return {vertex.position[0], vertex.position[1], vertex.position[2]}; }

// Clusters the emissive triangles into a few glow sprites.
std::vector<GpuModel::Glow> findGlows(const ModelMesh::Detail& detail, const Palette& palette) {
  std::vector<GpuModel::Glow> glows;
  for (size_t i = 0; i + 2 < detail.indices.size(); i += 3) {
    const ModelVertex* triangle[3];
    for (size_t k = 0; k < 3; k++) triangle[k] = &detail.vertices[detail.indices[i + k]];
    if (triangle[0]->colour >= palette.Count()) continue;
    const Colour& colour = palette.Get(kSummer, triangle[0]->colour);
    if (colour.a < .05f) continue;

    const Vector3 a = positionOf(*triangle[0]), b = positionOf(*triangle[1]), c = positionOf(*triangle[2]);
    const Vector3 middle = (a + b + c) / 3.f;
    const float area = glm::length(glm::cross(b - a, c - a)) * .5f;
    // A triangle joins the first glow whose centre is under half a unit away. As centres move
    // while glows grow, the result depends on the order of the triangles.
    auto glow =
        std::find_if(glows.begin(), glows.end(), [&](auto& g) { return distance(Vector3(g.position), middle) < .5f; });
    if (glow == glows.end()) glow = glows.insert(glow, {Vector4(middle, 0), Vector4(0)});
    // Position and colour are means weighted by area: a first triangle of area 1 gets share 1 and
    // replaces the zero colour, and a second one of area 3 gets 3 / 4 = .75.
    const float all = glow->position.w + area, share = area / std::max(all, 1e-6f);
    glow->colour = lerp(glow->colour, Vector4(colour.r, colour.g, colour.b, colour.a), share);
    glow->position = Vector4(lerp(Vector3(glow->position), middle, share), all);
  }
  return glows;
}

bool isPlant(const ModelMesh::Detail& detail) {
  const auto swaying = std::ranges::count_if(detail.vertices, [](const ModelVertex& vertex) { return vertex.sway; });
  // Doubling the count avoids the rounding of a halved size: 2 of 3 swaying vertices make a plant,
  // 1 of 2 don't, and an empty mesh is none.
  return size_t(swaying) * 2 > detail.vertices.size();
}

// Moves the triangles whose first vertex passes a test to the end of a range, and returns them as a separate range.
template <class Test>
GpuModel::Range splitOff(GpuModel::Range& range, std::vector<uint32_t>& indices, Test test) {
  std::vector<uint32_t> moved;
  // Kept triangles are compacted in place, which works because end never passes i. With the range
  // {0, 9} and a passing middle triangle, range becomes {0, 6} and the result is {6, 3}.
  uint32_t end = range.first;
  for (uint32_t i = range.first; i + 2 < range.first + range.count; i += 3)
    if (test(indices[i]))
      moved.insert(moved.end(), {indices[i], indices[i + 1], indices[i + 2]});
    else
      for (uint32_t k = 0; k < 3; k++) indices[end++] = indices[i + k];
  std::copy(moved.begin(), moved.end(), indices.begin() + end);
  range.count = end - range.first;
  return {end, uint32_t(moved.size())};
}

}  // namespace

GpuModel::GpuModel(const ModelMesh& model, const Palette& palette, Graphics::Id instances)
    : near(Upload(model.near, palette, instances)),
      far(Upload(model.far, palette, instances)),
      limbs(LimbShadows::FindLimbs(model)),
      bends(isPlant(model.far)),
      middle((model.low + model.high) * .5f),
      radius(distance(model.low, model.high) * .5f) {}

GpuModel::Detail GpuModel::Upload(const ModelMesh::Detail& detail, const Palette& palette, Graphics::Id instances) {
  Detail gpu;
  std::vector<uint32_t> indices = detail.indices;
  gpu.all = gpu.solid = {0, uint32_t(indices.size())};
  for (const ModelPart& part : detail.parts)
    if (part.name.empty())
      gpu.solid = {part.firstIndex, part.indexCount};
    else
      gpu.props[part.name] = {part.firstIndex, part.indexCount};

  const int stream = palette.Find("stream");
  gpu.water = splitOff(gpu.solid, indices, [&](uint32_t index) { return detail.vertices[index].colour == stream; });
  // Both halves lie inside solid, which keeps its own range, so it can be drawn whole or by bone.
  gpu.rootBone = gpu.solid;
  gpu.otherBones = splitOff(gpu.rootBone, indices, [&](uint32_t index) { return detail.vertices[index].bone != 0; });

  Graphics& graphics = Graphics::Get();
  gpu.vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
  gpu.indices = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(gpu.vertices.Get(), std::span(detail.vertices));
  graphics.FillBuffer(gpu.indices.Get(), std::span(std::as_const(indices)));
  gpu.vertexArray = {Graphics::eVertexArray,
                     graphics.MakeVertexArray({gpu.vertices.Get(), sizeof(ModelVertex), kVertexAttributes},
                                              gpu.indices.Get(), {instances, sizeof(Instance), kInstanceAttributes})};
  gpu.glows = findGlows(detail, palette);
  return gpu;
}
