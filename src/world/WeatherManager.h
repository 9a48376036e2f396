#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/Singleton.h"
#include "engine/objects/Ref.h"
#include "world/Season.h"
#include "world/WeatherEvent.h"

class Building;
class Json;

// The island's weather and seasons. Idle weathers follow each other, and now and then a special event such as a storm
// damages one or two buildings. The season changes every three game days.
class WeatherManager : public Singleton<WeatherManager> {
 public:
  using Season = ::Season;
  using enum ::Season;

  const WeatherEvent* GetCurrentWeather() const { return m_CurrentWeather.get(); }
  Season GetCurrentSeason() const { return m_Season; }
  const char* GetCurrentSeasonTextTag() const;
  bool IsWeatherEventActive() const;
  float GetTimeUntilNextWeatherEvent() const { return m_TimeUntilNextWeatherEvent; }
  float GetTimeLeftOfCurrentWeatherEvent() const;
  bool HasSeasonChangePopupPending() const { return m_ShouldShowWeatherChangedPopup; }
  int GetDaysElapedInCurrentSeason() const;
  int GetNumSeasonChanges() const { return m_SeasonChanges; }
  bool IsIAPSunshine() const { return m_IsIAPSunshine; }

  void SetWeather(std::string_view id);
  void SetWeather(WeatherPtr weather);
  void SetSunshine(int durationSecs);
  void SelectRandomIdleWeather();
  void StartWeatherEvent();

  // These change the season without a popup and without changing the weather.
  void SetSeasonSpring() { SetSeason(eSpring); }
  void SetSeasonSummer() { SetSeason(eSummer); }
  void SetSeasonAutumn() { SetSeason(eAutumn); }
  void SetSeasonWinter() { SetSeason(eWinter); }

  // For developers. The next step replaces these values with those of the current weather.
  void SetWindOff() { SetWind(0); }
  void SetWindLow() { SetWind(1); }
  void SetWindMed() { SetWind(2); }
  void SetWindHigh() { SetWind(3); }
  void SetWindVeryHigh() { SetWind(4); }
  void SetSeaOff();
  void SetSeaLow();
  void SetSeaMed();
  void SetSeaHigh();

  void Process();  // once a frame
  void SetUpdatesEnabled(bool enabled) { m_UpdatesEnabled = enabled; }
  void Reset();
  void Unload();
  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

 private:
  friend class Singleton<WeatherManager>;
  WeatherManager();
  void SetSeason(Season season);
  void SetWind(int power);  // 0 to 4
  void ResetNextWeatherTimer();
  void StepWeather(float delta);
  void StepSeason();
  void UpdateDailyDamage();
  void UpdateVFX(float delta);
  void UpdateAmbientAudio();
  void OfferSeasonPopup();

  float m_WindAnimationTimer = 0;
  float m_DesiredWindScale = 0.25f, m_DesiredWindBias = 4, m_DesiredWindSpeed = 1;
  float m_WindScale = 0.25f, m_WindBias = 4, m_WindSpeed = 1;
  bool m_DesiredWindEnabled = true, m_WindEnabled = true;
  Season m_Season = eSummer;
  int m_LastUpdateDay = -1;
  WeatherPtr m_CurrentWeather;
  int m_SeasonChanges = 0;
  float m_LiveTimeElapsedInCurrentWeather = 0, m_CurrentWeatherDuration = -1, m_TimeUntilNextWeatherEvent = -1;
  bool m_UpdatesEnabled = false;
  int m_GameDayOfLastSeasonChange = -1;
  float m_CampFireGatherBonus = 1;
  std::string m_AmbientAudio;
  bool m_IsIAPSunshine = false, m_ShouldShowWeatherChangedPopup = false, m_AmbientAudioNeedsUpdating = true;
  std::vector<Ref<Building>> m_WeatherEventDamage;
};
