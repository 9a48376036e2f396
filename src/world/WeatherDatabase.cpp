#include "core/shell/CloudDatabaseManager.h"
#include "economy/Economy.h"
#include "world/WeatherManager.h"

WeatherDatabase& WeatherDatabase::Instance() {
  static WeatherDatabase instance;
  return instance;
}

void WeatherDatabase::LoadDatabase() {
  LoadFromData(CloudDatabaseManager::Instance().GetDatabase("Weather.Weather"), true);
  UnloadCSVData();
}

void WeatherDatabase::ParseRow(const CSVRow& row) {
  auto weather = std::make_shared<WeatherEvent>();
  weather->m_ID = row.GetString("ID");
  weather->m_MinXPLVL = row.GetInteger("MinXPLVL");
  weather->m_IsSpecialEvent = row.GetBool("SpecialEvent");
  weather->m_VFX = row.GetString("VFX");
  weather->m_HUDAlert = row.GetString("HudAlert");
  weather->m_2DVFX = row.GetString("2DVFX");
  weather->m_VFXCameraOffset = row.GetNumber("VFXCameraOffset");
  weather->m_CloudShadow = row.GetString("CloudShadow");
  weather->m_RainImpactRate = row.GetNumber("RainImpactRate");
  weather->m_CloudShadowSpeed = row.GetNumber("CloudShadowSpeed");
  weather->m_WellBeing = row.GetNumber("WellBeing");
  weather->m_LightShafts = row.GetBool("LightShafts");
  weather->m_Audio = row.GetString("Audio");
  weather->m_Fog = row.GetBool("Fog");
  weather->m_Lightning = row.GetBool("Lightning");
  weather->m_FogSpeed = row.GetNumber("FogSpeed");
  weather->m_SkyLightIntensity = row.GetNumber("SkyLightIntensity");
  weather->m_WindPower = row.GetInteger("Wind", 1);
  weather->m_SeaPower = row.GetInteger("Sea", 1);
  weather->m_MinTimeSeconds = row.GetNumber("MinTimeSeconds", 1);
  weather->m_MaxTimeSeconds = row.GetNumber("MaxTimeSeconds", 1);
  weather->m_DamagePerSecond = row.GetNumber("DamagePerSecond", 1);
  weather->m_EnabledInSpring = row.GetBool("Spring");
  weather->m_EnabledInSummer = row.GetBool("Summer");
  weather->m_EnabledInAutumn = row.GetBool("Autumn");
  weather->m_EnabledInWinter = row.GetBool("Winter");
  if (weather->m_ID.empty() || !m_WeatherEventsByID.emplace(weather->m_ID, weather).second) return;
  (weather->m_IsSpecialEvent ? m_SpecialEvents : m_IdleEvents).push_back(std::move(weather));
}

WeatherDatabase::WeatherPtr WeatherDatabase::GetWeather(std::string_view id) const {
  const auto found = m_WeatherEventsByID.find(std::string(id));
  return found == m_WeatherEventsByID.end() ? nullptr : found->second;
}

static bool canCome(const WeatherDatabase::WeatherEvent& weather, WeatherManager::Season season) {
  if (weather.m_MinXPLVL > Economy::Instance().XpLevelTruncated()) return false;
  switch (season) {
    case WeatherManager::eSpring:
      return weather.m_EnabledInSpring;
    case WeatherManager::eSummer:
      return weather.m_EnabledInSummer;
    case WeatherManager::eAutumn:
      return weather.m_EnabledInAutumn;
    case WeatherManager::eWinter:
      return weather.m_EnabledInWinter;
    default:
      return season == WeatherManager::eUnknown;
  }
}

std::vector<WeatherDatabase::WeatherPtr> WeatherDatabase::GetIdleWeather(WeatherManager::Season season,
                                                                         const WeatherEvent* ignore) const {
  std::vector<WeatherPtr> candidates;
  for (const WeatherPtr& weather : m_IdleEvents)
    if (weather.get() != ignore && canCome(*weather, season)) candidates.push_back(weather);
  return candidates;
}

std::vector<WeatherDatabase::WeatherPtr> WeatherDatabase::GetSpecialEventWeather(WeatherManager::Season season) const {
  std::vector<WeatherPtr> candidates;
  for (const WeatherPtr& weather : m_SpecialEvents)
    if (canCome(*weather, season)) candidates.push_back(weather);
  return candidates;
}
