/*
 * Decides which point lights take effect and keeps a baked light map of them. Each selection
 * yields two results: the best-ranked lights go straight into the caller's uniforms, and the wider
 * set waits in m_selected. UpdateLightMap draws that set into the texture only when it differs
 * from m_baked, so a still scene costs one comparison. Call SelectLights first and upload the
 * uniforms afterwards.
 */
#include "engine/drawing/lighting/PointLighting.h"

#include <algorithm>
#include <iterator>

#include "engine/drawing/ComponentRegistry.h"
#include "engine/drawing/backends/DrawCount.h"
#include "engine/drawing/lighting/FrameUniforms.h"
#include "engine/drawing/lighting/Lights.h"
#include "engine/drawing/materials/Shaders.h"
#include "engine/ground/Colliders.h"

namespace {

constexpr int kLightMapSide = 256;
constexpr float kDayIntensity = .14f;
constexpr float kDusk = .2f;  // above this night level, more than one light is on
constexpr size_t kMaxBakedLights = 24;

float heightAboveGround(Vector3 position) {
  float ground = -1e9f;
  for (const Collider::Hit& hit : RayCasts::Below(position.x, position.z, position.y))
    ground = std::max(ground, hit.point.y);
  // Anything still near the starting value means that nothing was hit; the light is then treated
  // as 1 unit above ground.
  return ground < -1e8f ? 1 : position.y - ground;
}

}  // namespace

PointLighting::PointLighting() : m_selected(kMaxBakedLights * 2, Vector4(0)) {
  Graphics& graphics = Graphics::Get();
  m_texture = {Graphics::eTexture, graphics.MakeTexture({.width = kLightMapSide, .height = kLightMapSide})};
  m_target = {Graphics::eTarget,
              graphics.MakeTarget(
                  {.width = kLightMapSide, .height = kLightMapSide, .colour = m_texture.Get(), .hasDepth = false})};
  graphics.SetGlobalTexture("_PointLightMap", m_texture.Get());
}

void PointLighting::SelectLights(Vector3 focus, float night, FrameUniforms& uniforms) {
  // Rounding keeps a slow dusk from changing m_selected, and so baking again, on every frame.
  const float strength = quantiseLight(lerp(kDayIntensity, 1, night));
  std::vector<const PointLight*> lights;
  std::ranges::copy_if(ComponentRegistry<PointLight>::All(), std::back_inserter(lights), &PointLight::IsActive);
  // Ranks by distance less twice the radius. With the default 3.6, a light 10 units away scores
  // 2.8 and comes before one of radius 1 at distance 5, which scores 3.
  std::ranges::stable_sort(lights, {}, [&](const PointLight* light) {
    return distance(light->GetObject().GetPosition(), focus) - light->m_Radius * 2;
  });
  // Up to a night level of .2 one light remains; above it, up to 24.
  lights.resize(std::min(lights.size(), night > kDusk ? kMaxBakedLights : 1));
  for (size_t i = 0; i < FrameUniforms::kPointLightCount; i++) {
    const bool isLit = i < lights.size();
    uniforms.pointLightPosition[i] =
        isLit ? Vector4(lights[i]->GetObject().GetPosition(), lights[i]->m_Radius) : Vector4(0);
    uniforms.pointLightColour[i] = isLit ? Vector4(lights[i]->m_Light * strength, 0) : Vector4(0);
  }

  // Sorts by address. As the camera moves, the same set of lights then gives the same m_selected,
  // whatever their ranking.
  std::ranges::sort(lights);  // a view-independent order avoids needless bakes
  m_selected.clear();
  for (const PointLight* light : lights) {
    const Vector3 position = light->GetObject().GetPosition();
    // The second component is the height above ground, not the world height that the frame
    // uniforms receive.
    m_selected.emplace_back(position.x, heightAboveGround(position), position.z, light->m_Radius);
    m_selected.emplace_back(light->m_Light * strength, 0);
  }
  m_selected.resize(kMaxBakedLights * 2, Vector4(0));
}

bool PointLighting::UpdateLightMap() {
  // An empty m_baked equals no vector, so the first call bakes, which gives the new texture its
  // contents even when no light is on.
  if (m_selected == m_baked) return false;
  m_baked = m_selected;
  // Passes 48 vectors as 192 floats; the padding in SelectLights guarantees that length.
  const Graphics::Uniform lights("_PointLights", &m_selected[0].x, int(m_selected.size()) * 4);
  static const Shader& shader = Shaders::Find("World/PointLightMap");
  Graphics::Get().SetTarget(m_target.Get(), {0, 0, kLightMapSide, kLightMapSide});
  countedDraw({.program = shader.GetProgram(), .count = 3, .state = shader.GetState(), .values = {&lights, 1}});
  return true;
}
