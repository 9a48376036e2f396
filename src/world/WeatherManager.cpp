/*
 * Advances the weather, the season, daily damage, wind and ambient sound once a frame while
 * updates are enabled. Changes of weather end in SetWeather(WeatherPtr), which restarts the
 * elapsed time and draws a duration, so SetSunshine and DeSerialize set their own values after
 * calling it. Idle weathers replace each other when their time is over, while a second timer
 * counts down to the next special event. The season follows the game day, and a flag keeps its
 * popup waiting until the screen is quiet. Saving carries the timers, the season and that flag
 * into the next session.
 */
#include "world/WeatherManager.h"

#include <algorithm>

#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "Kiv/Menus/MenuRoot.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PopupGate.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Random.h"
#include "engine/base/Seasons.h"
#include "engine/base/Text.h"
#include "engine/drawing/materials/Material.h"
#include "engine/files/Json.h"
#include "presentation/sea/WaterPlane.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/Pages.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "world/Building.h"
#include "world/CampFire.h"
#include "world/WeatherDatabase.h"

static constexpr const char* SUNSHINE = "IAPSunshine";
static constexpr int kMaxSeasonChanges = 1'000'000;  // a count from a damaged save must not overflow

WeatherManager::WeatherManager() {
  auto& menu = Kiv::DebugMenu::Instance();
  const auto add = [&](const char* path, std::initializer_list<const char*> ids) {
    // The handler runs long after this loop, so it copies the pointer. The string literal behind
    // it lives as long as the program.
    for (const char* id : ids) menu.AddDebugMenuItem(path, id, [this, id] { SetWeather(id); });
  };
  add("WEATHER/OVERRIDE/IDLE", {"Sunny", "Calm", "LightRain", "LightSnow", "Leaves", "HeavySidewaysRain"});
  add("WEATHER/OVERRIDE/WINDY", {"Gale1"});
  add("WEATHER/OVERRIDE/STORM", {"Storm1", "Storm2", "Storm3", "Storm4"});
  add("WEATHER/OVERRIDE/SNOW", {"Snow1", "Snow2", "Snow3", "Snow4"});
  menu.AddDebugMenuItem("WEATHER", "EVENT NOW", [this] { StartWeatherEvent(); });
  menu.AddDebugMenuItem("WEATHER", "IDLE NOW", [this] { SelectRandomIdleWeather(); });
  menu.AddDebugMenuItem("WEATHER/SEASON", "Spring", [this] { SetSeasonSpring(); });
  menu.AddDebugMenuItem("WEATHER/SEASON", "Summer", [this] { SetSeasonSummer(); });
  menu.AddDebugMenuItem("WEATHER/SEASON", "Autumn", [this] { SetSeasonAutumn(); });
  menu.AddDebugMenuItem("WEATHER/SEASON", "Winter", [this] { SetSeasonWinter(); });
}

// ---- queries ----

const char* WeatherManager::GetCurrentSeasonTextTag() const {
  // A negative season becomes a huge size_t, so this one comparison guards both ends of the array.
  return size_t(m_Season) < kSeasonNames.size() ? kSeasonNames[size_t(m_Season)] : "";
}

bool WeatherManager::IsWeatherEventActive() const { return m_CurrentWeather && m_CurrentWeather->m_IsSpecialEvent; }

float WeatherManager::GetTimeLeftOfCurrentWeatherEvent() const {
  // Also answers for idle weather. The result is never negative: a duration of 90 with 100 seconds
  // elapsed gives 0, and so does the unset duration of -1.
  return std::max(0.f, m_CurrentWeatherDuration - m_LiveTimeElapsedInCurrentWeather);
}

int WeatherManager::GetDaysElapedInCurrentSeason() const {
  return int(GameClock::GetGameDay()) - m_GameDayOfLastSeasonChange;
}

// ---- weather ----

void WeatherManager::SetWeather(std::string_view id) {
  // An unknown id leaves the current weather and its timers untouched.
  if (WeatherPtr weather = WeatherDatabase::Instance().GetWeather(id)) SetWeather(std::move(weather));
}

void WeatherManager::SetWeather(WeatherPtr weather) {
  if (!weather) return;
  // Restarting a weather with the same ID renews its duration but does not repeat the alert.
  const bool isOther = !m_CurrentWeather || weather->m_ID != m_CurrentWeather->m_ID;
  if (isOther && !weather->m_HUDAlert.empty())
    GameAlertManager::Instance().AddAlert("Weather", weather->m_HUDAlert, {});
  // Must come before the assignment below, since it asks about the weather that is being replaced.
  // An event counts as complete here even when it is cut short.
  if (IsWeatherEventActive()) StatsManager::Instance().AddToStat(StatsManager::StatID_WeatherEventComplete, 1);
  m_CurrentWeather = std::move(weather);
  m_CampFireGatherBonus = SettingsDatabase::Instance().GetFloatSetting("GATHER_AT_FIRE_WEATHER_SPEED_BONUS");
  m_IsIAPSunshine = m_CurrentWeather->m_ID == SUNSHINE;
  m_LiveTimeElapsedInCurrentWeather = 0;
  // Drawn afresh each time, between the limits of the new weather. The default limits of a
  // WeatherEvent are both -1, so such a weather is already over at its next step.
  m_CurrentWeatherDuration = Random::Range(m_CurrentWeather->m_MinTimeSeconds, m_CurrentWeather->m_MaxTimeSeconds);
  m_AmbientAudio = m_CurrentWeather->m_Audio;
  // Only marks the track as outdated. UpdateAmbientAudio switches when the load screen and any
  // playing music allow it.
  m_AmbientAudioNeedsUpdating = true;
}

static WeatherPtr drawOne(const WeatherDatabase::Weathers& candidates) {
  // Relies on the integer Range leaving out its upper bound: three candidates give the indices 0
  // to 2.
  return candidates.empty() ? nullptr : candidates[size_t(Random::Range(0, int(candidates.size())))];
}

void WeatherManager::SelectRandomIdleWeather() {
  WeatherPtr next = drawOne(WeatherDatabase::Instance().GetIdleWeather(m_Season, m_CurrentWeather.get()));
  // Without a candidate a default event takes over, so m_CurrentWeather is never null afterwards.
  // Its duration of -1 makes the next step try another draw.
  SetWeather(next ? next : std::make_shared<const WeatherEvent>());
}

void WeatherManager::ResetNextWeatherTimer() {
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  m_TimeUntilNextWeatherEvent = Random::Range(settings.GetFloatSetting("MIN_TIME_BETWEEN_EVENTS_SECONDS_LIVE_TIME"),
                                              settings.GetFloatSetting("MAX_TIME_BETWEEN_EVENTS_SECONDS_LIVE_TIME"));
}

void WeatherManager::StartWeatherEvent() {
  // The timer is renewed first, whatever happens below. If no event is possible, the next attempt
  // therefore waits a full interval instead of coming in the next frame.
  ResetNextWeatherTimer();
  const bool isOldEnough = Economy::Instance().XpLevelTruncated() >=
                           SettingsDatabase::Instance().GetIntSetting("WEATHER_EVENT_MIN_XP_LEVEL");
  if (WeatherPtr event = isOldEnough ? drawOne(WeatherDatabase::Instance().GetSpecialEventWeather(m_Season)) : nullptr)
    SetWeather(std::move(event));
  else
    SelectRandomIdleWeather();
}

void WeatherManager::SetSunshine(int durationSecs) {
  if (durationSecs <= 0) return;
  if (m_IsIAPSunshine) {
    // Extends the running sunshine without touching the elapsed time: 600 seconds with 200
    // elapsed, plus another 600, leaves 1000.
    m_CurrentWeatherDuration += float(durationSecs);
  } else {
    SetWeather(SUNSHINE);
    // Replaces the duration that SetWeather has just drawn, so the order matters.
    m_CurrentWeatherDuration = float(durationSecs);
  }
}

// ---- per-frame step ----

void WeatherManager::Process() {
  if (!m_UpdatesEnabled) return;
  const float delta = Clock::GetDelta();
  // StepWeather and UpdateVFX dereference the current weather, so one must be chosen before they
  // run.
  if (!m_CurrentWeather) SelectRandomIdleWeather();
  StepWeather(delta);
  StepSeason();
  UpdateDailyDamage();
  UpdateVFX(delta);
  UpdateAmbientAudio();
  OfferSeasonPopup();
}

// Picks a random building that can be damaged; null without any.
static Building* pickBuilding() {
  GameWorld* world = GameWorld::GetInstance();
  if (!world) return nullptr;
  const auto& buildings = world->GetDamageableBuildings();
  return buildings.empty() ? nullptr : buildings[size_t(Random::Range(0, int(buildings.size())))].Get();
}

void WeatherManager::StepWeather(float delta) {
  const bool isEvent = IsWeatherEventActive();
  // Gathering at the camp fire makes an event pass faster. With a bonus of 2, a 60 second storm is
  // over after 30 seconds. The damage below still uses the plain delta, so a shorter storm also
  // does less harm.
  m_LiveTimeElapsedInCurrentWeather += isEvent && CampFire::IsGathering() ? delta * m_CampFireGatherBonus : delta;
  const bool isOver = m_LiveTimeElapsedInCurrentWeather >= m_CurrentWeatherDuration;
  if (!isEvent) {
    if (isOver) SelectRandomIdleWeather();
    // Reached only in idle weather, so the countdown to the next event stands still during an
    // event.
    m_TimeUntilNextWeatherEvent -= delta;
    if (m_TimeUntilNextWeatherEvent < 0) StartWeatherEvent();
    return;
  }
  // The targets are drawn once and kept for the whole event. With no damageable building the list
  // stays empty and the draw is repeated in the next frame. The same building can be drawn twice
  // and then takes double damage. The list is not saved, so a storm resumed after loading picks
  // new targets.
  if (m_WeatherEventDamage.empty())
    for (int count = Random::Range(1, 3); count > 0; count--)
      if (Building* building = pickBuilding()) m_WeatherEventDamage.push_back(building);
  for (const Ref<Building>& building : m_WeatherEventDamage)
    if (building) building->ApplyDamage(m_CurrentWeather->m_DamagePerSecond * delta);
  if (!isOver) return;
  SelectRandomIdleWeather();
  // Counts the pause from the end of the event, not from its start.
  ResetNextWeatherTimer();
  Analytics::Instance().RecordEvent(AnalyticsEvent("weatherEventOver"));
  m_WeatherEventDamage.clear();
}

void WeatherManager::StepSeason() {
  const int today = int(GameClock::GetGameDay());
  // The last change lies in the future when the device's clock was set back.
  m_GameDayOfLastSeasonChange = std::min(m_GameDayOfLastSeasonChange, today);
  // With three days per season, a change on day 4 is followed by the next on day 7. After a longer
  // absence the season still advances by only one, because the date is then set to today.
  if (today - m_GameDayOfLastSeasonChange < GameConfig::DAYS_PER_SEASON) return;
  m_Season = seasonAfter(m_Season);
  m_SeasonChanges++;
  m_ShouldShowWeatherChangedPopup = true;
  m_GameDayOfLastSeasonChange = today;
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SEASON_CHANGE);
  // Not AddToStat: older versions did not count the seasons that changed while the game was closed.
  StatsManager::Instance().SetStat(StatsManager::StatID_SeasonComplete, float(m_SeasonChanges));
  // Comes after m_Season has changed, so that the draw uses the new season. It also replaces an
  // event that is still running.
  SelectRandomIdleWeather();
}

void WeatherManager::SetSeason(Season season) {
  // While updates are disabled, the recorded day is left as it is.
  if (m_UpdatesEnabled) m_GameDayOfLastSeasonChange = int(GameClock::GetGameDay());
  m_Season = season;
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_SEASON_CHANGE);
}

void WeatherManager::UpdateDailyDamage() {
  const int today = int(GameClock::GetGameDay());
  // The first update after a start without a saved day only records the day. Several missed days
  // count as one new day.
  const bool isNewDay = m_LastUpdateDay >= 0 && today != m_LastUpdateDay;
  m_LastUpdateDay = today;
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  // The day has been recorded already, so a day below the required level is not made up for later.
  if (!isNewDay || Economy::Instance().XpLevelTruncated() < settings.GetIntSetting("DAILY_DAMAGE_MIN_XP_LEVEL")) return;
  for (int hits = settings.GetIntSetting("DailyDamageNumHits"); hits > 0; hits--)
    if (Building* building = pickBuilding()) building->ApplyDailyDamage(1);
}

// ---- wind and sea ----

struct Wind {
  float scale, bias, speed;
};
// Indexed by wind power, 0 to 4.
static constexpr Wind kWinds[] = {{0, 0, 0}, {0.1f, 0, 1}, {0.3f, 0.8f, 1.1f}, {0.5f, 1.5f, 1.5f}, {0.8f, 2, 2.5f}};

void WeatherManager::SetWind(int power) {
  // A power outside the table gets the values of power 3, the same as SetWindHigh.
  const Wind& wind = kWinds[power >= 0 && power < int(std::size(kWinds)) ? power : 3];
  m_DesiredWindScale = wind.scale;
  m_DesiredWindBias = wind.bias;
  m_DesiredWindSpeed = wind.speed;
  m_DesiredWindEnabled = power != 0;
}

static void setSea(float speedX, float speedZ, float frequency, float height) {
  WaterPlane* sea = WaterPlane::GetInstance();
  if (!sea) return;
  // Undoes an earlier SetSeaOff.
  sea->m_MovementEnabled = true;
  sea->m_DesiredWaveSpeedX = speedX;
  sea->m_DesiredWaveSpeedZ = speedZ;
  sea->m_DesiredWaveFreq = frequency;
  sea->m_DesiredWaveFreq2 = 0.01f;
  sea->m_DesiredWaveHeight = height;
  sea->m_DesiredNormalBiasA = 1.8f;
  sea->m_DesiredNormalBiasB = 0.14f;
}
void WeatherManager::SetSeaOff() {
  if (WaterPlane* sea = WaterPlane::GetInstance()) sea->m_MovementEnabled = false;
}
void WeatherManager::SetSeaLow() { setSea(-1, 0.001f, 1, 0.05f); }
void WeatherManager::SetSeaMed() { setSea(-2, 0.003f, 2, 0.05f); }
void WeatherManager::SetSeaHigh() { setSea(-3, 0.003f, 2, 0.07f); }

void WeatherManager::UpdateVFX(float delta) {
  // The speed is accumulated rather than multiplied with the total time, so a change of speed
  // alters the pace without making the animation jump.
  m_WindAnimationTimer += delta * m_WindSpeed;
  static const std::string s_Timer = "_WindAnimationTimer";  // avoids an allocation in each frame
  Material::SetGlobal(s_Timer, m_WindAnimationTimer);
  Material::SetGlobal("_WindScale", m_WindEnabled ? m_WindScale : 0);
  Material::SetGlobal("_WindBias", m_WindEnabled ? m_WindBias : 0);
  SetWind(m_CurrentWeather->m_WindPower);
  SetSeaLow();
  // Each frame covers a fraction of the remaining gap equal to delta, about 1.7 percent at 60
  // frames a second, so the wind changes gradually.
  m_WindScale = lerp(m_WindScale, m_DesiredWindScale, delta);
  m_WindBias = lerp(m_WindBias, m_DesiredWindBias, delta);
  m_WindSpeed = lerp(m_WindSpeed, m_DesiredWindSpeed, delta);
  // When the wind is turned off it stays enabled while its scale fades, and stops below 0.001.
  // Switching it off at once would cut the movement short.
  m_WindEnabled = m_DesiredWindEnabled || (m_WindEnabled && m_WindScale >= 0.001f);
}

// ---- sound and popup ----

void WeatherManager::UpdateAmbientAudio() {
  // Loading ends with music, which would cut off a track that began before it.
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  if (!loadScreen || !loadScreen->IsFullyHidden()) return;
  // Music is not interrupted. The weather's track follows when the music has ended.
  AudioManager& audio = AudioManager::Instance();
  const bool isOutdated = m_AmbientAudioNeedsUpdating && !toLower(audio.GetCurrentMusic()).starts_with("music_");
  // Goes on when nothing is playing, or when the track belongs to an earlier weather. A track
  // whose name starts with "music_", in any case, is left to finish.
  if (audio.IsMusicPlaying() && !isOutdated) return;
  audio.PlayMusic(m_AmbientAudio, 0.5f, true);
  m_AmbientAudioNeedsUpdating = false;
}

void WeatherManager::OfferSeasonPopup() {
  if (!m_ShouldShowWeatherChangedPopup) return;
  const GameWorld* world = GameWorld::GetInstance();
  const MenuLayerLoadScreen* loadScreen = MenuLayerLoadScreen::GetInstance();
  MenuRoot* menus = MenuRoot::Instance();
  const bool isQuiet = world && world->IsFullyLoaded() && loadScreen && loadScreen->IsFullyHidden() && menus &&
                       !menus->IsPopupShown() && isOnPage(Page::HUD) && !menus->IsChangingMenu() &&
                       !isIslandBehindLetterbox();
  // The flag is cleared only when the popup was really shown. Otherwise the offer is repeated in
  // the next frame, and after a restart too, since the flag is saved.
  if (isQuiet && menus->ShowPopup(Popup::SeasonChanged)) m_ShouldShowWeatherChangedPopup = false;
}

// ---- new game, loading and saving ----

void WeatherManager::Reset() {
  m_SeasonChanges = 0;
  m_LiveTimeElapsedInCurrentWeather = 0;
  m_CurrentWeatherDuration = m_TimeUntilNextWeatherEvent = -1;
  m_GameDayOfLastSeasonChange = -1;
  m_ShouldShowWeatherChangedPopup = false;
  m_WeatherEventDamage.clear();
  SetWeather("Sunny");
  // With updates enabled this replaces the -1 above with today. That is why Unload disables them
  // only after Reset.
  SetSeasonSummer();
}

void WeatherManager::Unload() {
  Reset();
  m_UpdatesEnabled = false;
}

void WeatherManager::Serialize(Json& object) const {
  object.Set("LastUpdateDay", m_LastUpdateDay);
  object.Set("SeasonChanges", m_SeasonChanges);
  // Only a special event is saved by ID. An idle weather is drawn anew on loading but keeps the
  // saved times.
  if (IsWeatherEventActive()) object.Set("CurrentWeather", m_CurrentWeather->m_ID);
  object.Set("LiveTimeElapsedInCurrentWeather", m_LiveTimeElapsedInCurrentWeather);
  object.Set("CurrentWeatherDuration", m_CurrentWeatherDuration);
  object.Set("TimeUntilNextWeatherEvent", m_TimeUntilNextWeatherEvent);
  object.Set("GameDayOfLastSeasonChange", m_GameDayOfLastSeasonChange);
  object.Set("Season", int(m_Season));
  object.Set("SSPopup", m_ShouldShowWeatherChangedPopup);
}

void WeatherManager::DeSerialize(const Json& token) {
  m_LastUpdateDay = token["LastUpdateDay"].AsInt(m_LastUpdateDay);
  const int today = int(GameClock::GetGameDay());
  // A missing day counts as today. The lower limit keeps the subtraction in StepSeason from
  // overflowing on a damaged value, and a day in the future is corrected there.
  m_GameDayOfLastSeasonChange = std::max(token["GameDayOfLastSeasonChange"].AsInt(today), -1);
  // Must be read before the weather is chosen, because the idle draw below depends on the season.
  m_Season = Season(std::clamp(token["Season"].AsInt(int(m_Season)), int(eSpring), int(eWinter)));
  m_SeasonChanges = std::clamp(token["SeasonChanges"].AsInt(), 0, kMaxSeasonChanges);
  m_ShouldShowWeatherChangedPopup = token["SSPopup"].AsBool();
  if (WeatherPtr weather = WeatherDatabase::Instance().GetWeather(token["CurrentWeather"].AsText()))
    SetWeather(std::move(weather));
  else
    SelectRandomIdleWeather();
  ResetNextWeatherTimer();
  // The freshly drawn timer serves as the fallback for a save without this value.
  m_TimeUntilNextWeatherEvent = token["TimeUntilNextWeatherEvent"].AsFloat(m_TimeUntilNextWeatherEvent);
  m_LiveTimeElapsedInCurrentWeather =
      token["LiveTimeElapsedInCurrentWeather"].AsFloat(m_LiveTimeElapsedInCurrentWeather);
  // The times are read last because SetWeather has overwritten both. Read earlier, a storm saved
  // after 40 of its 60 seconds would start again from 0.
  m_CurrentWeatherDuration = token["CurrentWeatherDuration"].AsFloat(m_CurrentWeatherDuration);
}
