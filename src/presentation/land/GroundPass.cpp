/*
 * Registers four passes over one shared vertex array: cliffs, meadow, stream bed and running
 * water. Prepare uploads the land and creates the baked ground; it is called from the cliff pass's
 * callbacks, and the other passes rely on its result. DrawPart and DrawShadowCasters then issue
 * one draw for each visible index range of a land part. The destructor removes the passes, whose
 * callbacks point to this object.
 */
#include "presentation/land/GroundPass.h"

#include <cstddef>

#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/drawing/materials/Shaders.h"
#include "presentation/land/VisibleRanges.h"

constexpr float kCloseView = 30;  // field of view, degrees; below it the baked texture needs detail noise

GroundPass::GroundPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  Drawing::Pass cliff = MakePass("World/Cliff", LandFile::eCliff), meadow = MakePass("World/Ground", LandFile::eMeadow);
  // Replaces the callback from MakePass, because the shader has to be chosen for each camera. A
  // field of view of 29 gets the close shader, and exactly 30 the normal one.
  meadow.draw = [this](Graphics&, const Camera& camera) {
    const Shader& shader = Shaders::Find(camera.m_FieldOfView < kCloseView ? "World/CloseGround" : "World/Ground");
    DrawPart(LandFile::eMeadow, shader, Frustum(camera.GetViewProjection()));
  };
  // Anti-aliased edges next to running water need a static background to blend with.
  Drawing::Pass bed = MakePass("World/StreamBed", LandFile::eStream);
  cliff.isStatic = meadow.isStatic = bed.isStatic = true;
  // Prepare must come first, as it creates m_bakedGround.
  cliff.prepare = [this](Graphics& graphics) {
    Prepare(graphics);
    m_bakedGround->Update(graphics);
  };
  // This prepares as well, so the geometry exists whether shadows or the visible ground are
  // handled first.
  cliff.drawShadowCasters = [this](Graphics& graphics, const SunView& sun) {
    Prepare(graphics);
    DrawShadowCasters(sun);
  };
  // The loop variable is a non-const reference, which cannot bind to the const elements of a plain
  // list of passes; std::ref lets it reach the local passes without copying them into the list.
  for (Drawing::Pass& pass : {std::ref(cliff), std::ref(meadow), std::ref(bed)})
    m_passes.push_back(Drawing::AddPass(pass));
  m_passes.push_back(Drawing::AddPass(MakePass("World/Stream", LandFile::eStream)));
}

GroundPass::~GroundPass() {
  for (const int pass : m_passes) Drawing::RemovePass(pass);
}

// The callback keeps a reference to the shader that Find returned, so that shader must outlive the
// pass.
Drawing::Pass GroundPass::MakePass(const char* name, LandFile::LandPart part) {
  const Shader& shader = Shaders::Find(name);
  return {name, shader.GetQueue(), 0, [this, part, &shader](Graphics&, const Camera& camera) {
            DrawPart(part, shader, Frustum(camera.GetViewProjection()));
          }};
}

void GroundPass::Prepare(Graphics& graphics) {
  // The vertex array is created after the buffers are filled, so its presence marks the upload as
  // done.
  if (m_vertexArray) return;
  using Vertex = LandFile::Vertex;
  // Positions are floats, while normals and cover are bytes that the GPU scales to -1..1 and 0..1.
  // The first number is the shader's attribute location; 2 is not supplied.
  static constexpr Graphics::Attribute kVertexAttributes[] = {{0, 3, Graphics::eFloat, offsetof(Vertex, position)},
                                                              {1, 3, Graphics::eSnorm8, offsetof(Vertex, normal)},
                                                              {3, 4, Graphics::eUnorm8, offsetof(Vertex, cover)}};
  m_vertices = {Graphics::eBuffer, graphics.MakeBuffer()};
  m_indices = {Graphics::eBuffer, graphics.MakeBuffer()};
  graphics.FillBuffer(m_vertices.Get(), std::span(m_land->vertices));
  graphics.FillBuffer(m_indices.Get(), std::span(m_land->indices));
  m_vertexArray = {
      Graphics::eVertexArray,
      graphics.MakeVertexArray({m_vertices.Get(), sizeof(Vertex), kVertexAttributes}, m_indices.Get(), {})};
  m_bakedGround = std::make_unique<BakedGround>(m_land, m_vertexArray.Get());
}

// Needs the vertex array, so Prepare must have run before.
void GroundPass::DrawPart(LandFile::LandPart part, const Shader& shader, const Frustum& frustum) const {
  forVisibleRanges(m_land->landPatches, part, frustum, [&](LandFile::Range range) {
    countedDraw({.program = shader.GetProgram(),
                 .vertexArray = m_vertexArray.Get(),
                 .first = range.first,
                 .count = range.count,
                 .state = shader.GetState()});
  });
}

void GroundPass::DrawShadowCasters(const SunView& sun) const {
  const Shader& shader = Shaders::Find("World/CliffShadowMap");
  // One uniform serves all the draws below, which point to it, so it has to stay alive until the
  // loop ends.
  const Graphics::Uniform view("_SunView", sun.view);
  // All land parts cast shadows, not just the cliffs that the shader is named after.
  for (int part = 0; part < LandFile::eLandParts; part++)
    forVisibleRanges(m_land->landPatches, part, sun.frustum, [&](LandFile::Range range) {
      countedDraw({.program = shader.GetProgram(),
                   .vertexArray = m_vertexArray.Get(),
                   .first = range.first,
                   .count = range.count,
                   .scissor = sun.scissor,
                   .state = shader.GetState(),
                   .values = {&view, 1}});
    });
}
