/*
 * Lets a beam of light swell and fade with a sine wave while the weather asks for light shafts.
 * OnStep moves the timer, takes the fade from it and hands that to the renderer. Each time the
 * wave turns positive, Appear picks a new place and pace, so the shaft moves only while it is
 * unseen.
 */
#include "presentation/LightShaft.h"

#include <cmath>

#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/objects/SceneObject.h"
#include "presentation/QuadBatch.h"
#include "presentation/ScreenGround.h"
#include "world/WeatherManager.h"

constexpr float kHurriesOut = 5;  // radians a second, once the weather has changed

void LightShaft::OnStart() {
  m_Renderer = GetObject().GetComponentInTree<MeshRenderer>();
  m_Timer = Random::Range(0.f, 5.f);
  if (!m_Renderer) return;
  m_Renderer->m_NeverCull = true;
  if (!m_Renderer->m_Mesh) m_Renderer->m_Mesh = MakeShaft();
}

void LightShaft::OnStep() {
  const WeatherEvent* weather =
      WeatherManager::IsInstanced() ? WeatherManager::Instance().GetCurrentWeather() : nullptr;
  const bool isWanted = weather && weather->m_LightShafts;
  const float delta = Clock::GetDelta();
  // Tests the fade of the step before: an unwanted shaft runs on until it is out, then its timer
  // rests.
  if (isWanted || m_Fade > 0) m_Timer += delta * m_Speed;
  m_Fade = std::sin(m_Timer);
  if (m_Fade < 0) {
    // Comes on top of m_Speed and so changes only how long the shaft stays hidden.
    if (isWanted) m_Timer += delta * m_OffSpeedIncrease;
  } else {
    if (!isWanted) m_Timer += delta * kHurriesOut;
    if (!m_Visible) Appear();
  }
  m_Visible = m_Fade > 0;
  if (!m_Renderer) return;
  m_Renderer->SetEnabled(m_Visible);
  if (Material* material = m_Renderer->GetOwnMaterial()) material->m_Colour = {0, 1, 0, std::max(m_Fade, 0.f)};
}

void LightShaft::Appear() {
  // Keeps the old place if no ground is found in the middle part of the screen.
  if (const std::optional<Vector3> place = pickGroundOnScreen({.3f, .3f}, {.7f, .7f})) GetObject().SetPosition(*place);
  m_Speed = Random::Range(.1f, .6f);
}

// Planes that cross in the beam's axis, so that it looks round from everywhere.
std::shared_ptr<Mesh> LightShaft::MakeShaft() {
  constexpr float kLength = 20, kFoot = 3.2f, kTop = 2.2f;  // units; the last two are half its width
  constexpr int kPlanes = 3;
  QuadBatch planes;
  for (int plane = 0; plane < kPlanes; plane++) {
    // Turns of 0, 60 and 120 degrees; half a circle is enough, since each plane reaches to both
    // sides of the axis.
    const Vector3 aside = rotate(fromEuler(0, 180.f / kPlanes * float(plane), 0), kRight), top = kUp * kLength;
    planes.Add({-aside * kFoot, aside * kFoot, top + aside * kTop, top - aside * kTop},
               QuadBatch::PlacesOf({0, 0, 1, 1}));
  }
  auto mesh = Mesh::Create();
  planes.Fill(*mesh);
  return mesh;
}
