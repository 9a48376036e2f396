#include "presentation/weather/WorldMood.h"

#include <algorithm>

#include "engine/base/Clock.h"
#include "engine/base/Seasons.h"
#include "engine/drawing/lighting/WorldLight.h"
#include "engine/particles/ParticleSurroundings.h"
#include "world/WeatherManager.h"

namespace {

constexpr float kBlendSpeed = 1.f / 6;           // weather blend per second
constexpr float kDarkest = .62f;                 // sky light of the darkest weather in the table
constexpr float kStrongestWind = 4;              // in the weather table
constexpr float kBreeze = .15f;                  // minimum wind, so that trees always sway
constexpr Vector3 kMaxWindVelocity(6.4f, 0, 2);  // velocity of the strongest wind, units per second

}  // namespace

void WorldMood::OnStart() { m_weather = GetWeather(); }

void WorldMood::OnStep() {
  const int season = std::min(int(WeatherManager::Instance().GetCurrentSeason()), int(WeatherManager::eWinter));
  const Weather wanted = GetWeather();
  const float step = kBlendSpeed * Clock::GetDelta();
  const Weather before = m_weather;
  m_weather.gloom = moveTowards(m_weather.gloom, wanted.gloom, step);
  m_weather.wind = moveTowards(m_weather.wind, wanted.wind, step);
  m_weather.wet = moveTowards(m_weather.wet, wanted.wet, step);
  const bool isSame = before.gloom == m_weather.gloom && before.wind == m_weather.wind && before.wet == m_weather.wet;
  if (season == m_season && isSame) return;
  m_season = season;
  WorldLight::SetAtmosphere(Mix(season, m_weather));
  ParticleSurroundings::Get().wind = kMaxWindVelocity * m_weather.wind;
}

WorldMood::Weather WorldMood::GetWeather() {
  const WeatherEvent* weather = WeatherManager::Instance().GetCurrentWeather();
  if (!weather) return {};
  const float light = weather->m_SkyLightIntensity > 0 ? weather->m_SkyLightIntensity : 1;
  return {.gloom = clamp01((1 - light) / (1 - kDarkest)),
          .wind = float(weather->m_WindPower) / kStrongestWind,
          .wet = weather->m_RainImpactRate > 0 ? 1.f : 0.f};
}

Atmosphere WorldMood::Mix(int season, const Weather& weather) {
  const Atmosphere& clear = Atmosphere::Find(kSeasonNames[size_t(season)]);
  Atmosphere mixed = Atmosphere::Mix(clear, Atmosphere::Find("Storm"), weather.gloom);
  mixed.snow = clear.snow;  // snow cover does not depend on the weather
  mixed.wet = weather.wet;
  mixed.wind = std::max(kBreeze, weather.wind * 1.3f - .3f);
  mixed.night = std::max(clear.night, mixed.night);
  return mixed;
}
