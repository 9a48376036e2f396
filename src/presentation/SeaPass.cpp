/*
 * Draws the sea in two passes, deep water and shore water, from one shared buffer of corners. The
 * constructor registers both passes with Drawing, which calls Draw for a camera; the destructor
 * takes them out again. Draw builds the buffer the first time, chooses the shader by the weather
 * and draws the patches in view.
 */
#include "presentation/SeaPass.h"

#include <cstddef>

#include "engine/drawing/Camera.h"
#include "engine/drawing/DrawCount.h"
#include "engine/drawing/Frustum.h"
#include "engine/drawing/Shaders.h"
#include "engine/drawing/WorldLight.h"

SeaPass::SeaPass(std::shared_ptr<const LandFile> land) : m_land(std::move(land)) {
  const std::pair<const char*, LandFile::SeaPart> parts[] = {{"World/DeepSea", LandFile::eDeepWater},
                                                             {"World/Sea", LandFile::eShoreWater}};
  // The passes hold a pointer to this object, which is why it cannot be copied and must remove
  // them before it goes.
  for (auto& [name, part] : parts)
    m_passes.push_back(
        Drawing::AddPass({name, Shaders::Find(name).GetQueue(), 0,
                          [this, part = part](Graphics&, const Camera& camera) { Draw(part, camera); }}));
}

SeaPass::~SeaPass() {
  for (const int pass : m_passes) Drawing::RemovePass(pass);
}

void SeaPass::Draw(LandFile::SeaPart part, const Camera& camera) {
  // Whichever pass draws first fills the buffer for both; the attributes have to match the fields
  // of SeaCorner.
  if (!m_shape) {
    using Corner = LandFile::SeaCorner;
    static constexpr Graphics::Attribute kCorner[] = {{0, 2, Graphics::eFloat, offsetof(Corner, place)},
                                                      {1, 1, Graphics::eFloat, offsetof(Corner, chance)},
                                                      {2, 2, Graphics::eFloat, offsetof(Corner, middle)}};
    Graphics& graphics = Graphics::Get();
    m_corners = {Graphics::eBuffer, graphics.MakeBuffer()};
    graphics.FillBuffer(m_corners.Get(), std::span(m_land->sea));
    m_shape = {Graphics::eShape, graphics.MakeShape({m_corners.Get(), sizeof(Corner), kCorner}, 0, {})};
  }
  // Crests may rise anywhere, so a rough sea is shaded in full everywhere.
  const bool isRough = WorldLight::GetAtmosphere().crests > 0;
  // In a rough sea both parts use one shader, but each pass keeps the queue of its calm shader, so
  // their order stays the same.
  const Shader& shader = Shaders::Find(isRough                        ? "World/RoughSea"
                                       : part == LandFile::eDeepWater ? "World/DeepSea"
                                                                      : "World/Sea");
  const Frustum frustum(camera.GetViewProjection());
  for (const LandFile::Patch& patch : m_land->seaPatches) {
    const LandFile::Range range = patch.parts[part];
    // Patches often hold only one kind of water; those with nothing of this part are passed over.
    if (range.count && frustum.Sees(patch.middle, patch.radius))
      countedDraw({.program = shader.GetProgram(),
                   .shape = m_shape.Get(),
                   .first = range.first,
                   .count = range.count,
                   .state = shader.GetState()});
  }
}
