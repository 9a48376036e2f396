#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/framework/CSVDatabase.h"
#include "core/framework/Singleton.h"
#include "engine/objects/Ref.h"

class Building;
class Json;

// The island's weather and seasons: quiet weathers follow each other, now and then a storm comes and damages a building
// or two, and every third day the season moves on.
class WeatherManager : public Singleton<WeatherManager> {
 public:
  enum Season { eSpring = 0, eSummer = 1, eAutumn = 2, eWinter = 3, eUnknown = 4 };
  struct WeatherEvent;
  using WeatherPtr = std::shared_ptr<const WeatherEvent>;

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

  // Without the popup and without new weather.
  void SetSeasonSpring() { SetSeason(eSpring); }
  void SetSeasonSummer() { SetSeason(eSummer); }
  void SetSeasonAutumn() { SetSeason(eAutumn); }
  void SetSeasonWinter() { SetSeason(eWinter); }

  // For developers; the weather sets its own at the next step.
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

// One row of the weather table.
struct WeatherManager::WeatherEvent {
  std::string m_ID;
  int m_MinXPLVL = 0;
  bool m_IsSpecialEvent = false;
  std::string m_VFX, m_HUDAlert, m_2DVFX;
  float m_VFXCameraOffset = 1;
  std::string m_CloudShadow = "WorldEffects/CloudMap";
  float m_RainImpactRate = 0, m_CloudShadowSpeed = 0.001f, m_WellBeing = 0;
  bool m_LightShafts = false;
  std::string m_Audio;
  bool m_Fog = false, m_Lightning = false;
  float m_FogSpeed = 0.01f, m_SkyLightIntensity = 0;
  int m_WindPower = 1, m_SeaPower = 1;
  float m_MinTimeSeconds = -1, m_MaxTimeSeconds = -1, m_DamagePerSecond = 0;
  bool m_EnabledInSpring = true, m_EnabledInSummer = true, m_EnabledInAutumn = true, m_EnabledInWinter = true;
};

class WeatherDatabase : public CSVDatabase {
 public:
  using WeatherEvent = WeatherManager::WeatherEvent;
  using WeatherPtr = WeatherManager::WeatherPtr;
  static WeatherDatabase& Instance();
  void LoadDatabase();
  WeatherPtr GetWeather(std::string_view id) const;  // null when there is none
  std::vector<WeatherPtr> GetIdleWeather(WeatherManager::Season season, const WeatherEvent* ignore) const;
  std::vector<WeatherPtr> GetSpecialEventWeather(WeatherManager::Season season) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::unordered_map<std::string, WeatherPtr> m_WeatherEventsByID;
  std::vector<WeatherPtr> m_IdleEvents, m_SpecialEvents;
};
