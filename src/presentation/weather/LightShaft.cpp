/*
 * Drives a shaft's opacity with the sine of a timer: the positive half of the wave is one
 * appearance, the negative half the pause. The weather only changes how fast the timer runs, so a
 * shaft fades out smoothly instead of vanishing.
 */
#include "presentation/weather/LightShaft.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/ComponentTypes.h"
#include "engine/objects/SceneObject.h"
#include "presentation/camera/ScreenGround.h"
#include "presentation/effects/QuadBatch.h"
#include "world/WeatherManager.h"

constexpr float kFadeOutSpeed = 5;  // radians per second, once the weather has changed

void LightShaft::Describe(ComponentFields<LightShaft>& fields) {
  fields.Add("m_Speed", &LightShaft::m_Speed).Add("m_OffSpeedIncrease", &LightShaft::m_OffSpeedIncrease);
}

void LightShaft::OnStart() {
  m_Renderer = GetObject().GetComponentInTree<MeshRenderer>();
  // A random start keeps several shafts from appearing together.
  m_Timer = Random::Range(0.f, 5.f);
  if (m_Renderer && !m_Renderer->m_Mesh) m_Renderer->m_Mesh = MakeShaft();
  BypassFrustrumCull();
}

void LightShaft::BypassFrustrumCull() {
  if (m_Renderer) m_Renderer->m_NeverCull = true;
}

void LightShaft::OnStep() {
  const WeatherEvent* weather =
      WeatherManager::IsInstanced() ? WeatherManager::Instance().GetCurrentWeather() : nullptr;
  const bool isWanted = weather && weather->m_LightShafts;
  const float delta = Clock::GetDelta();
  // In unsuitable weather the timer stops once the shaft is dark, and it stays hidden.
  if (isWanted || m_Fade > 0) m_Timer += delta * m_Speed;
  m_Fade = std::sin(m_Timer);
  if (m_Fade < 0) {
    // Shortens the pause: at a speed of .3 an increase of 1 gives 1.3 radians per second, so half
    // a wave takes 2.4 s instead of 10.5.
    if (isWanted) m_Timer += delta * m_OffSpeedIncrease;
  } else {
    if (!isWanted) m_Timer += delta * kFadeOutSpeed;
    // m_Visible still holds the last step's state, so this runs once per appearance, while the
    // shaft is faint enough to be moved unseen.
    if (!m_Visible) Appear();
  }
  m_Visible = m_Fade > 0;
  if (!m_Renderer) return;
  m_Renderer->SetEnabled(m_Visible);
  if (Material* material = m_Renderer->GetOwnMaterial()) material->m_Colour = {0, 1, 0, std::max(m_Fade, 0.f)};
}

void LightShaft::Appear() {
  // If no ground is found, the shaft comes back where it was.
  if (const std::optional<Vector3> position = pickRandomVisibleGround({.3f, .3f}, {.7f, .7f}))
    GetObject().SetPosition(*position);
  // Half a wave at these speeds lasts between about 5 and 31 seconds.
  m_Speed = Random::Range(.1f, .6f);
}

// Builds several narrow rays, because one wide beam would only wash out the village. Each ray is two crossed quads, so
// that it is visible from any side.
std::shared_ptr<Mesh> LightShaft::MakeShaft() {
  struct Streak {
    float x, z, halfWidth, length;  // units
  };
  constexpr Streak kRays[] = {{0, 0, 1.5f, 24}, {-1.7f, -2.4f, .7f, 18}, {1.8f, 2.2f, .9f, 20}, {-2.2f, 1.4f, .5f, 16}};
  constexpr float kTop = .6f;  // of the width at the foot
  QuadBatch planes;
  for (const Streak& ray : kRays)
    for (const Vector3 across : {kRight, kForward}) {
      const Vector3 foot(ray.x, 0, ray.z), top = foot + kUp * ray.length, aside = across * ray.halfWidth;
      // Narrower at the top: a half width of 1.5 at the foot becomes .9.
      planes.Add({foot - aside, foot + aside, top + aside * kTop, top - aside * kTop}, QuadBatch::UvsOf({0, 0, 1, 1}),
                 {}, cross(across, kUp));
    }
  auto mesh = Mesh::Create();
  planes.Fill(*mesh);
  return mesh;
}
