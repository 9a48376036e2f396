/*
 * Chooses which lamps light the scene and bakes them into a ground texture. SelectLamps ranks the
 * active lamps, writes the first few to the frame uniforms and keeps a larger set in m_selected.
 * UpdateLightMap then compares that set with the last baked one and draws only if they differ, so
 * it must run after SelectLamps.
 */
#include "engine/drawing/lighting/LampLighting.h"

#include <algorithm>
#include <iterator>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/lighting/FrameUniforms.h"
#include "engine/drawing/lighting/Lamp.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/ground/Colliders.h"

namespace {

constexpr int kLampMapSide = 256;
constexpr float kDayIntensity = .14f;
constexpr float kDusk = .2f;  // above this night level more than one lamp is lit
constexpr size_t kMaxBakedLamps = 24;

// Takes the highest surface below the lamp. A lamp at height 3 over hits at .5 and 2 gives 1; with
// no hit the height is assumed to be 1.
float heightAboveGround(Vector3 position) {
  float ground = -1e9f;
  for (const Collider::Hit& hit : RayCasts::Below(position.x, position.z, position.y))
    ground = std::max(ground, hit.point.y);
  return ground < -1e8f ? 1 : position.y - ground;
}

}  // namespace

// m_baked starts empty, which equals no selection, so the first UpdateLightMap bakes even if no
// lamp is lit.
LampLighting::LampLighting() : m_selected(kMaxBakedLamps * 2, Vector4(0)) {
  Graphics& graphics = Graphics::Get();
  m_texture = {Graphics::eTexture, graphics.MakeTexture({.width = kLampMapSide, .height = kLampMapSide})};
  m_target = {Graphics::eTarget,
              graphics.MakeTarget(
                  {.width = kLampMapSide, .height = kLampMapSide, .colour = m_texture.Get(), .hasDepth = false})};
  graphics.SetGlobalTexture("_LampMap", m_texture.Get());
}

void LampLighting::SelectLamps(Vector3 focus, float night, FrameUniforms& uniforms) {
  const float strength = quantiseLight(lerp(kDayIntensity, 1, night));
  std::vector<const Lamp*> lamps;
  std::ranges::copy_if(ComponentRegistry<Lamp>::All(), std::back_inserter(lamps), &Lamp::IsActive);
  // Twice the radius is taken off the distance, so a large lamp can beat a nearer small one:
  // radius 5 at distance 12 scores 2, radius 1 at distance 5 scores 3.
  std::ranges::stable_sort(lamps, {}, [&](const Lamp* lamp) {
    return distance(lamp->GetObject().GetPosition(), focus) - lamp->m_Radius * 2;
  });
  lamps.resize(std::min(lamps.size(), night > kDusk ? kMaxBakedLamps : 1));
  // Must run before the sort below, which loses the order by nearness. Slots without a lamp are
  // zeroed, so that none keeps an earlier lamp.
  for (size_t i = 0; i < FrameUniforms::kLampCount; i++) {
    const bool isLit = i < lamps.size();
    uniforms.lampPosition[i] = isLit ? Vector4(lamps[i]->GetObject().GetPosition(), lamps[i]->m_Radius) : Vector4(0);
    uniforms.lampLight[i] = isLit ? Vector4(lamps[i]->m_Light * strength, 0) : Vector4(0);
  }

  std::ranges::sort(lamps);  // a view-independent order avoids needless bakes
  m_selected.clear();
  for (const Lamp* lamp : lamps) {
    const Vector3 position = lamp->GetObject().GetPosition();
    m_selected.emplace_back(position.x, heightAboveGround(position), position.z, lamp->m_Radius);
    m_selected.emplace_back(lamp->m_Light * strength, 0);
  }
  // Padding to 48 vectors keeps the uniform array at a constant size and clears the unused
  // entries.
  m_selected.resize(kMaxBakedLamps * 2, Vector4(0));
}

bool LampLighting::UpdateLightMap() {
  if (m_selected == m_baked) return false;
  m_baked = m_selected;
  const Graphics::Uniform lamps("_Lamps", &m_selected[0].x, int(m_selected.size()) * 4);
  static const Shader& shader = Shaders::Find("World/LampMap");
  Graphics::Get().SetTarget(m_target.Get(), {0, 0, kLampMapSide, kLampMapSide});
  countedDraw({.program = shader.GetProgram(), .count = 3, .state = shader.GetState(), .values = {&lamps, 1}});
  return true;
}
