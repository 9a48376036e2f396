#include "presentation/weather/SkyLight.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/objects/SceneObject.h"
#include "world/WeatherManager.h"

constexpr float kFlashIntensity = 10, kFlashDecay = 15;  // full sunlight is 1; decay per second

static Ref<SkyLight> s_instance;

SkyLight* SkyLight::GetInstance() { return s_instance.Get(); }

void SkyLight::OnStart() {
  s_instance = this;
  m_Light = GetObject().GetComponent<SunLight>();
  if (m_Light) m_DefaultIntensity = m_CurrentIntensity = m_Light->m_Intensity;
}

void SkyLight::TriggerLightning() { m_Lightning = kFlashIntensity; }

void SkyLight::OnStep() {
  if (const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather())
    m_DesiredIntensity = weather->m_SkyLightIntensity > 0 ? weather->m_SkyLightIntensity : m_DefaultIntensity;
  m_CurrentIntensity = lerp(m_CurrentIntensity, m_DesiredIntensity, Clock::GetDelta());
  if (m_Light) m_Light->m_Intensity = m_CurrentIntensity + m_Lightning;
  m_Lightning = std::max(m_Lightning - m_Lightning * kFlashDecay * Clock::GetDelta(), 0.f);
}
