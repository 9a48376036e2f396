/*
 * Turns a ModelMesh into GPU buffers plus the index ranges, glow spots, limbs and bounds that go
 * with them. Each detail goes through Upload, which reorders a private copy of the indices so that
 * water, fixed and turning triangles form unbroken runs. The order matters: parts set the dry
 * range, water leaves it first, the bone split uses what remains, and the index buffer is filled
 * after that.
 */
#include "engine/drawing/meshes/ModelCard.h"

#include <algorithm>
#include <cstddef>

#include "engine/base/Palette.h"

namespace {

// Glows are worked out once, at upload, so they use this fixed set of palette colours.
constexpr int kSummer = 1;

constexpr Graphics::Attribute kCorner[] = {{0, 3, Graphics::eFloat, offsetof(ModelVertex, position)},
                                           {1, 3, Graphics::eSignedShare, offsetof(ModelVertex, normal)},
                                           {2, 1, Graphics::eShare, offsetof(ModelVertex, sway)},
                                           {3, 4, Graphics::eShare, offsetof(ModelVertex, colour)},
                                           {4, 1, Graphics::eByte, offsetof(ModelVertex, bone)}};
// Attributes 5 to 7 read four floats each at bytes 0, 16 and 32, so Copy must begin with 48 bytes
// of floats.
constexpr Graphics::Attribute kCopy[] = {{5, 4, Graphics::eFloat, 0},
                                         {6, 4, Graphics::eFloat, 16},
                                         {7, 4, Graphics::eFloat, 32},
                                         {8, 3, Graphics::eFloat, offsetof(ModelCard::Copy, tone)},
                                         {9, 4, Graphics::eShare, offsetof(ModelCard::Copy, tint)}};

Vector3 placeOf(const ModelVertex& vertex) { return {vertex.position[0], vertex.position[1], vertex.position[2]}; }

// Gathers triangles that shine into a few spots.
std::vector<ModelCard::Glow> findGlows(const ModelMesh::Detail& detail, const Palette& palette) {
  std::vector<ModelCard::Glow> glows;
  for (size_t i = 0; i + 2 < detail.indices.size(); i += 3) {
    const ModelVertex* corners[3];
    for (size_t k = 0; k < 3; k++) corners[k] = &detail.vertices[detail.indices[i + k]];
    // The first corner decides the colour of the whole triangle; an index beyond the palette or an
    // alpha below .05 means that it doesn't shine.
    if (corners[0]->colour >= palette.Count()) continue;
    const Colour& colour = palette.Get(kSummer, corners[0]->colour);
    if (colour.a < .05f) continue;

    const Vector3 a = placeOf(*corners[0]), b = placeOf(*corners[1]), c = placeOf(*corners[2]);
    const Vector3 middle = (a + b + c) / 3.f;
    const float area = glm::length(glm::cross(b - a, c - a)) * .5f;
    auto spot =
        std::find_if(glows.begin(), glows.end(), [&](auto& g) { return distance(Vector3(g.place), middle) < .5f; });
    // insert may move the storage, so the iterator it returns replaces the old one.
    if (spot == glows.end()) spot = glows.insert(spot, {Vector4(middle, 0), Vector4(0)});
    // The floor of 1e-6 keeps triangles without area from dividing by zero: they get share 0 and
    // leave an existing spot as it was.
    const float all = spot->place.w + area, share = area / std::max(all, 1e-6f);
    spot->colour = lerp(spot->colour, Vector4(colour.r, colour.g, colour.b, colour.a), share);
    spot->place = Vector4(lerp(Vector3(spot->place), middle, share), all);
  }
  return glows;
}

bool isPlant(const ModelMesh::Detail& detail) {
  const auto swaying = std::ranges::count_if(detail.vertices, [](const ModelVertex& vertex) { return vertex.sway; });
  return size_t(swaying) * 2 > detail.vertices.size();
}

// Moves the triangles whose first corner passes a test to the end of a range, and cuts them off it.
template <class Test>
ModelCard::Range splitOff(ModelCard::Range& range, std::vector<uint32_t>& indices, Test test) {
  std::vector<uint32_t> moved;
  uint32_t end = range.first;
  for (uint32_t i = range.first; i + 2 < range.first + range.count; i += 3)
    if (test(indices[i]))
      moved.insert(moved.end(), {indices[i], indices[i + 1], indices[i + 2]});
    else
      for (uint32_t k = 0; k < 3; k++) indices[end++] = indices[i + k];
  // The passing triangles fill the gap that compaction left. If the count is a multiple of three,
  // both ranges together cover the old one, and indices outside it keep their place.
  std::copy(moved.begin(), moved.end(), indices.begin() + end);
  range.count = end - range.first;
  return {end, uint32_t(moved.size())};
}

}  // namespace

// The radius is half the diagonal of the box, so a sphere around middle encloses it: a box from
// (-1, 0, -1) to (1, 2, 1) gives middle (0, 1, 0) and radius 1.73.
ModelCard::ModelCard(const ModelMesh& model, const Palette& palette, Graphics::Id copies)
    : near(Upload(model.near, palette, copies)),
      far(Upload(model.far, palette, copies)),
      limbs(LimbShadows::FindLimbs(model)),
      bends(isPlant(model.far)),
      middle((model.low + model.high) * .5f),
      radius(distance(model.low, model.high) * .5f) {}

ModelCard::Detail ModelCard::Upload(const ModelMesh::Detail& detail, const Palette& palette, Graphics::Id copies) {
  Detail card;
  std::vector<uint32_t> indices = detail.indices;
  // A model without an unnamed part keeps all its indices in dry, those of named parts included.
  card.all = card.dry = {0, uint32_t(indices.size())};
  for (const ModelPart& part : detail.parts)
    if (part.name.empty())
      card.dry = {part.firstIndex, part.indexCount};
    else
      card.held[part.name] = {part.firstIndex, part.indexCount};

  const int stream = palette.Find("stream");
  card.water = splitOff(card.dry, indices, [&](uint32_t corner) { return detail.vertices[corner].colour == stream; });
  card.fixed = card.dry;
  card.turning = splitOff(card.fixed, indices, [&](uint32_t corner) { return detail.vertices[corner].bone != 0; });

  Graphics& graphics = Graphics::Get();
  card.vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
  card.indices = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(card.vertices.Get(), std::span(detail.vertices));
  graphics.FillBuffer(card.indices.Get(), std::span(std::as_const(indices)));
  card.shape = {Graphics::eShape, graphics.MakeShape({card.vertices.Get(), sizeof(ModelVertex), kCorner},
                                                     card.indices.Get(), {copies, sizeof(Copy), kCopy})};
  card.glows = findGlows(detail, palette);
  return card;
}
