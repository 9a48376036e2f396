/*
 * Sorts the sea's triangles into square patches and draws the visible ones in two passes, one for
 * the shore and one for open water. Both passes call Prepare before drawing, which brings the GPU
 * buffers up to date with the WaterPlane. The indices change only with the base mesh, the vertices
 * with every new wave frame.
 */
#include "presentation/sea/SeaPass.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <map>

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/drawing/materials/Shaders.h"
#include "presentation/land/VisibleRanges.h"

constexpr float kSeaPatchSide = 16;      // units
constexpr float kWaveHeight = .5f;       // units, for culling
constexpr float kOpenWaterFrom = -7.5f;  // distance inland, units; no foam or caustics further out

SeaPass::SeaPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  const std::pair<const char*, Part> parts[] = {{"World/OpenSea", eOpen}, {"World/Sea", eShore}};
  for (auto& [name, part] : parts)
    m_passes.push_back(
        Drawing::AddPass({name, Shaders::Find(name).GetQueue(), 0,
                          [this, part = part](Graphics&, const Camera& camera) { Draw(part, camera); }}));
}

// The pass callbacks hold this object's address, so they have to be removed before it is gone.
SeaPass::~SeaPass() {
  for (const int pass : m_passes) Drawing::RemovePass(pass);
}

void SeaPass::Prepare(Graphics& graphics) {
  using Vertex = WaterPlane::Vertex;
  if (!m_vertexArray) {
    static constexpr Graphics::Attribute kVertexAttributes[] = {{0, 3, Graphics::eFloat, offsetof(Vertex, position)},
                                                                {1, 4, Graphics::eSnorm8, offsetof(Vertex, normal)}};
    m_vertexBuffer = {Graphics::eBuffer, graphics.MakeBuffer()};
    m_indices = {Graphics::eBuffer, graphics.MakeBuffer()};
    m_vertexArray = {
        Graphics::eVertexArray,
        graphics.MakeVertexArray({m_vertexBuffer.Get(), sizeof(Vertex), kVertexAttributes}, m_indices.Get(), {})};
    // New buffers are empty; forgetting the base mesh makes the comparison below fill them again.
    m_base = nullptr;
  }
  WaterPlane* water = WaterPlane::GetInstance();
  const WaterPlane::MeshPtr base = water ? water->GetBaseMesh() : nullptr;
  // m_base shares ownership, so a rebuilt mesh cannot get the old one's address and be mistaken
  // for it. Without a mesh, Sort clears the patches and nothing is drawn.
  if (base != m_base) {
    m_base = base;
    m_shownFrame.reset();
    Sort(base ? *base : WaterPlane::SeaMesh());
    graphics.FillBuffer(m_indices.Get(), std::span(std::as_const(m_order)));
  }
  // After the reset above m_shownFrame equals no frame number, not even 0, so a new mesh is
  // uploaded at once. The second pass of a picture finds the same frame and returns here.
  if (!base || m_shownFrame == water->GetShownFrame()) return;
  m_shownFrame = water->GetShownFrame();
  graphics.FillBuffer(m_vertexBuffer.Get(), std::span(water->GetMesh()));
}

void SeaPass::Sort(const WaterPlane::SeaMesh& mesh) {
  struct Patch {
    Vector3 low{1e9f}, high{-1e9f};
    std::vector<uint32_t> vertices[eParts];
  };
  std::map<std::pair<int, int>, Patch> patches;  // by z, then x
  for (uint32_t first = 0; first + 2 < mesh.size(); first += 3) {
    const Vector3 centre = (mesh[first].position + mesh[first + 1].position + mesh[first + 2].position) / 3.f;
    // Rounded down rather than towards zero: x = -20 gives -1.25 and square -2. Truncation would
    // make the squares around zero twice as wide.
    Patch& patch = patches[{int(std::floor(centre.z / kSeaPatchSide)), int(std::floor(centre.x / kSeaPatchSide))}];
    float inland = -1e9f;
    for (uint32_t vertex = first; vertex < first + 3; vertex++) {
      const Vector3 position = mesh[vertex].position;
      inland = std::max(inland, m_land->map.GetShore(position.x, position.z));
      patch.low = glm::min(patch.low, position);
      patch.high = glm::max(patch.high, position);
    }
    // A triangle is open water only if all its corners are far enough out. Corners at -9, -8 and
    // -6 give -6, which is shore.
    auto& vertices = patch.vertices[inland < kOpenWaterFrom ? eOpen : eShore];
    vertices.insert(vertices.end(), {first, first + 1, first + 2});
  }

  m_order.clear();
  m_patches.clear();
  // The resting mesh is flat, so without the extra height a patch could be culled while its waves
  // are in view.
  for (const auto& [square, patch] : patches)
    m_patches.push_back(
        {(patch.low + patch.high) * .5f, (patch.high - patch.low) * .5f + Vector3(0, kWaveHeight, 0), {}});
  // Both loops walk the same map, so range stays in step with the patches. Shore counts of 30, 0
  // and 12 give ranges that start at 0, 30 and 30, which can be merged into one draw of 42.
  for (int part = 0; part < eParts; part++) {
    auto range = m_patches.begin();
    for (const auto& [square, patch] : patches) {
      const auto& vertices = patch.vertices[part];
      (range++)->parts[part] = {uint32_t(m_order.size()), uint32_t(vertices.size())};
      m_order.insert(m_order.end(), vertices.begin(), vertices.end());
    }
  }
}

void SeaPass::Draw(Part part, const Camera& camera) {
  Prepare(Graphics::Get());
  // Whitecaps can appear anywhere, so a rough sea uses the per-pixel shader throughout.
  const bool isRough = WorldLight::GetAtmosphere().crests > 0;
  // Only the shader depends on the weather. Each pass keeps its own ranges and its queue, so no
  // triangle is drawn twice.
  const Shader& shader = Shaders::Find(isRough ? "World/RoughSea" : part == eOpen ? "World/OpenSea" : "World/Sea");
  forVisibleRanges(m_patches, part, Frustum(camera.GetViewProjection()), [&](LandFile::Range range) {
    countedDraw({.program = shader.GetProgram(),
                 .vertexArray = m_vertexArray.Get(),
                 .first = range.first,
                 .count = range.count,
                 .state = shader.GetState()});
  });
}
