/*
 * Keeps a particle system in step with the current weather. Process compares the weather's effect
 * name with the last one applied and acts only on a change, so a running effect is not loaded
 * again every frame.
 */
#include "screens/shared/MenuLayer2DParticles.h"

#include "Kiv/SVG/particles/SVGParticleSystem.h"
#include "world/WeatherManager.h"

bool MenuLayer2DParticles::Initialize() {
  if (!MenuLayer::Initialize()) return false;
  m_WeatherParticleSystem = &Scene().Get("Root").Create<SVGParticleSystem>();
  return true;
}

void MenuLayer2DParticles::Process() {
  MenuLayer::Process();
  const WeatherEvent* weather =
      WeatherManager::IsInstanced() ? WeatherManager::Instance().GetCurrentWeather() : nullptr;
  // Without a current weather the last effect stays as it is.
  if (!weather || weather->m_2DVFX == m_CurrentWeather2DVFX) return;
  m_CurrentWeather2DVFX = weather->m_2DVFX;
  if (m_CurrentWeather2DVFX.empty())
    m_WeatherParticleSystem->EnableAllEmitters(false);  // particles that are already out live on
  else
    m_WeatherParticleSystem->LoadSystem(m_CurrentWeather2DVFX);
}
