/*
 * Turns each table row into a shared, read-only event that is stored twice: in a map for lookup by
 * ID, and in one of two lists, idle or special. The queries for possible weathers copy the
 * matching pointers out of one list, so callers may change the result freely.
 */
#include "world/WeatherDatabase.h"

#include "economy/Economy.h"
#include "world/WeatherManager.h"

// A row overwrites the defaults of WeatherEvent for the fields read here. m_AllowsGathering has no
// column, so it stays true for weathers from the table.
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
  // A row without an ID is dropped, and of several rows with the same ID the first wins. Leaving
  // here also keeps a dropped row out of the lists, so whatever they offer can be found by
  // GetWeather too.
  if (weather->m_ID.empty() || !m_WeatherEventsByID.emplace(weather->m_ID, weather).second) return;
  (weather->m_IsSpecialEvent ? m_SpecialEvents : m_IdleEvents).push_back(std::move(weather));
}

WeatherPtr WeatherDatabase::GetWeather(std::string_view id) const {
  const auto found = m_WeatherEventsByID.find(std::string(id));
  return found == m_WeatherEventsByID.end() ? nullptr : found->second;
}

// ---- possible weathers ----

static bool isEnabledIn(const WeatherEvent& weather, WeatherManager::Season season) {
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
      // An unknown season lets every weather through. A value outside the enum lets none through.
      return season == WeatherManager::eUnknown;
  }
}

// The event to ignore is compared by address, not by ID, so an event that was not taken from this
// table excludes nothing. The level limit is inclusive: m_MinXPLVL 5 is left out at level 4 and
// allowed at level 5.
static WeatherDatabase::Weathers filterWeathers(const WeatherDatabase::Weathers& all, WeatherManager::Season season,
                                                const WeatherEvent* ignore) {
  const int level = Economy::Instance().XpLevelTruncated();
  WeatherDatabase::Weathers candidates;
  for (const WeatherPtr& weather : all)
    if (weather.get() != ignore && weather->m_MinXPLVL <= level && isEnabledIn(*weather, season))
      candidates.push_back(weather);
  return candidates;
}

WeatherDatabase::Weathers WeatherDatabase::GetIdleWeather(WeatherManager::Season season,
                                                          const WeatherEvent* ignore) const {
  return filterWeathers(m_IdleEvents, season, ignore);
}
// Nothing is ignored here, so the same special event can come twice in a row.
WeatherDatabase::Weathers WeatherDatabase::GetSpecialEventWeather(WeatherManager::Season season) const {
  return filterWeathers(m_SpecialEvents, season, nullptr);
}
