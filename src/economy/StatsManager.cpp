/*
 * Keeps named counters and, once per frame, recalculates the wellbeing from the state of the
 * world. Game code adds to the counters, and each such change is announced as an event. Process
 * does nothing until DeSerialize has run, because that call also reads the bands and modifiers
 * from SettingsDatabase, which must be loaded by then. From there control goes through
 * StepPlayTime and StepWellBeing to CalculateWellBeing, which adds the parts from FindParts to the
 * bonuses queued by OnWellBeingEvent. A change of level may then raise an alert. Totals and
 * today's play time are saved, but session counters and running bonuses are not.
 */
#include "economy/StatsManager.h"

#include <algorithm>

#include "core/framework/config/GameConfig.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/framework/time/GameClock.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/Report.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/files/Json.h"
#include "quests/alerts/GameAlertManager.h"
#include "quests/rewards/AchievementManager.h"
#include "services/analytics/AnalyticsEvent.h"
#include "world/Building.h"
#include "world/CampFire.h"
#include "world/CampFireDatabase.h"
#include "world/WeatherManager.h"

StatsManager::StatsManager() {
  // The callback holds a pointer to this object. The entry is kept because DBGToggleDebug rewrites
  // its title.
  m_DebugToggleMenuEntry =
      Kiv::DebugMenu::Instance().AddDebugMenuItem("STATS", "Debug:Off", [this] { DBGToggleDebug(); });
}

// ---- counting ----

static void announce(const std::string& id) {
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_STAT_UPDATED, id);
}

// The counters change before the event is sent, so a listener that calls GetStat sees the new
// value. With a building, three events are sent: for the building, for its group, and last for the
// plain id.
void StatsManager::AddToStat(const std::string& id, float amount, const Ref<Building>& building) {
  m_NumericStats[id] += amount;
  m_NumericStatsThisSession[id] += amount;
  if (building) AddToStatByBuilding(id, amount, *building);
  announce(id);
}

void StatsManager::AddToStatByBuilding(const std::string& id, float amount, const Building& building) {
  // For the stat "ItemHarvest", a building "Hut2" of the group "Hut" is counted under
  // "ItemHarvest_Hut2" and "ItemHarvest_Hut". GetStat accepts these combined names too.
  const std::string byBuilding = id + "_" + building.GetDatabaseID(), byGroup = id + "_" + building.GetGroupID();
  m_NumericStatByBuildingId[byBuilding] += amount;
  m_NumericStatByBuildingTag[byGroup] += amount;
  announce(byBuilding);
  announce(byGroup);
}

// The session counter gets the same value, not the difference, and the counters by building stay
// as they are.
void StatsManager::SetStat(const std::string& id, float amount) {
  m_NumericStats[id] = amount;
  m_NumericStatsThisSession[id] = amount;
  announce(id);
}

// The first map that holds the id decides, even if its value is 0. Plain totals come first, then
// groups, then single buildings. An id that was never counted gives 0.
float StatsManager::GetStat(std::string_view id) const {
  for (const Counters* counters : {&m_NumericStats, &m_NumericStatByBuildingTag, &m_NumericStatByBuildingId})
    if (const float* value = counters->Find(id)) return *value;
  return 0;
}

float StatsManager::GetThisSesssionStat(std::string_view id) const { return m_NumericStatsThisSession.Get(id); }

void StatsManager::AddToResourceCollectedStat(const std::string& itemId, float amount, const Ref<Building>& building) {
  AddToStat("RES_" + itemId, amount, building);
}
float StatsManager::GetResourceCollectedStat(const std::string& itemId) const { return GetStat("RES_" + itemId); }
float StatsManager::GetThisSesssionResourceCollectedStat(const std::string& itemId) const {
  return GetThisSesssionStat("RES_" + itemId);
}

void StatsManager::AddToCraftedStat(const std::string& produceId, float amount, const Ref<Building>& building) {
  constexpr std::string_view counted[] = {"ColoniserBoat", "CeremonialDress", "CeremonialHat",
                                          GameConfig::RESOURCE_ID_WATER};
  // Products outside the list are not counted at all.
  if (std::find(std::begin(counted), std::end(counted), produceId) == std::end(counted)) return;
  AddToStat("Crafted_" + produceId, amount, building);

  // A dress and a hat make an outfit. It is complete when there were fewer pieces of the kind that was just made.
  const bool isDress = produceId == "CeremonialDress", isHat = produceId == "CeremonialHat";
  const float dresses = GetStat("Crafted_CeremonialDress"), hats = GetStat("Crafted_CeremonialHat");
  // Both counts already include the new piece. With 2 dresses and 3 hats, another dress makes it 3
  // to 3 and completes an outfit; one more makes it 4 to 3 and completes none.
  if ((isDress && dresses <= hats) || (isHat && dresses >= hats)) AddToStat("Crafted_CeremonialOutfit", 1, building);
}

// ---- wellbeing ----

struct WellBeingEventRow {
  const char *stat, *bonus, *seconds;  // the last two are names of settings
};
// The event number is the index into this table, so the rows must stay in the order of
// WellBeingEventId. A new event needs its enum value and its row at the same position.
static constexpr WellBeingEventRow kWellBeingEvents[] = {
    {StatsManager::StatID_LevelUp, "WB_LEVEL_UP_BONUS_MODIFIER", "WB_LEVEL_UP_BONUS_SECONDS"},
    {StatsManager::StatID_PopulationIncrease, "WB_POPULATION_UP_BONUS_MODIFIER", "WB_POPULATION_UP_BONUS_SECONDS"},
    {StatsManager::StatID_PopulationDecrease, "WB_POPULATION_DOWN_BONUS_MODIFIER", "WB_POPULATION_DOWN_BONUS_SECONDS"},
    {StatsManager::StatID_QuestComplete, "WB_QUEST_COMPLETE_BONUS_MODIFER", "WB_QUEST_COMPLETE_BONUS_SECONDS"},
    {StatsManager::StatID_ItemHarvest, "WB_ITEM_HARVEST_BONUS_MODIFIER", "WB_ITEM_HARVEST_BONUS_SECONDS"},
    {StatsManager::StatID_ScavengeHarvest, "WB_ITEM_SCAVENGED_BONUS_MODIFIER", "WB_ITEM_SCAVENGED_BONUS_SECONDS"},
    {StatsManager::StatID_CraftComplete, "WB_ITEM_CRAFTED_BONUS_MODIFIER", "WB_ITEM_CRAFTED_BONUS_SECONDS"},
    {StatsManager::StatID_BuildingOrUpgradeComplete, "WB_BUILDING_UPGRADED_BONUS_MODIFIER",
     "WB_BUILDING_UPGRADED_BONUS_SECONDS"},
    {StatsManager::StatID_StoreFullMessageSeen, "WB_STORE_FULL_POPUP_SEEN_BONUS_MODIFIER",
     "WB_STORE_FULL_POPUP_SEEN_BONUS_SECONDS"},
    {StatsManager::StatID_ProductionCancelled, "WB_PRODUCTION_CANCELLED_BONUS_MODIFIER",
     "WB_PRODUCTION_CANCELLED_BONUS_SECONDS"},
};

void StatsManager::OnWellBeingEvent(WellBeingEventId event) {
  // The cast turns a negative value into a huge one, so this one test rejects both ends of the
  // range.
  if (size_t(event) >= std::size(kWellBeingEvents)) return;
  if (event == eStoreFullMessageSeen) EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_STORE_FULL);
  const WellBeingEventRow& row = kWellBeingEvents[event];
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  // Bonus and duration are copied now, so a later change of the settings affects only new events.
  // Equal events stack: two level-ups within the duration count twice.
  m_WellBeingEvents.push_back({row.stat, settings.GetFloatSetting(row.bonus), settings.GetFloatSetting(row.seconds)});
  AddToStat(row.stat, 1);
}

// Reads the settings whose names end in 0 to 4. A missing one is logged by SettingsDatabase and
// counts as 0.
void StatsManager::Bands::Read(const std::string& rangeKey, const std::string& modifierKey) {
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  for (size_t i = 0; i < kBands; i++) {
    ranges[i] = settings.GetFloatSetting(rangeKey + std::to_string(i));
    modifiers[i] = settings.GetFloatSetting(modifierKey + std::to_string(i));
  }
}

float StatsManager::Bands::Find(float value) const {
  float modifier = 0;
  // The loop does not stop at the first match, so the starts must rise from band to band. With
  // starts 0, 0.25, 0.5, 0.75 and 1, a value of 0.6 passes the first three and gets modifiers[2].
  // A value below all starts gets 0.
  for (size_t i = 0; i < kBands; i++)
    if (value >= ranges[i]) modifier = modifiers[i];
  return modifier;
}

StatsManager::Parts StatsManager::FindParts() const {
  Parts parts;
  GameWorld* world = GameWorld::GetInstance();
  // Without a world all parts stay 0, and only the baseline and the event bonuses count.
  if (!world) return parts;
  const CampFire* fire = CampFire::GetInstance();
  parts.isGathering = fire && fire->IsGatherAtFireEnabled();
  parts.fire = parts.isGathering ? m_GatherAtFireBonus : 0;
  if (const auto* weather = WeatherManager::Instance().GetCurrentWeather()) parts.weather = weather->m_WellBeing;

  const PeopleManager& people = world->GetPeopleManager();
  // While the camp gathers at the fire nobody counts as busy, but the band for 0 is still looked
  // up and may give a modifier.
  parts.busy = parts.isGathering ? 0 : people.GetAllocatedPeopleRatio();
  parts.people = m_AllocatedPeople.Find(parts.busy);

  float hp = 0, maxHp = 0;
  for (const Ref<Building>& building : world->GetDamageableBuildings()) {
    if (!building) continue;
    // Hit points are summed before dividing, so strong buildings weigh more: 50 of 100 and 300 of
    // 300 give 350 of 400, a health of 0.875.
    hp += building->GetHP();
    maxHp += building->GetMaxHP();
  }
  // Avoids a division by zero. Without hit points to compare, the repair modifier stays 0 instead
  // of coming from the lowest band.
  if (maxHp > 0) {
    parts.health = hp / maxHp;
    parts.repair = m_Repair.Find(parts.health);
  }

  // Villagers who cannot work because their building is destroyed.
  if (!parts.isGathering)
    for (const auto& person : people.GetAllPeople())
      parts.blockedPeople += person->GetAllocatedBuilding() && person->GetAllocatedBuilding()->IsDestroyed() &&
                             person->GetBuildingAllocationReason() != PeopleManager::Person::eRepair;
  // Villagers assigned for repair are not counted, as a destroyed building is no obstacle to them.
  // With 3 blocked villagers and a modifier of -2 this part is -6.
  parts.blocked = m_BlockedPersonModifier * float(parts.blockedPeople);
  parts.playTime = m_SecondsPlayed.Find(float(m_SecondsPlayedToday));
  return parts;
}

void StatsManager::CalculateWellBeing(float elapsedTime) {
  const Parts parts = FindParts();
  // The sum starts afresh on each call, so only the time left of the events carries over between
  // frames. It is not limited to a range.
  m_WellBeing =
      m_BaseLineWellbeing + parts.repair + parts.weather + parts.people + parts.blocked + parts.playTime + parts.fire;

  // A bonus still counts in the frame in which its time runs out.
  std::erase_if(m_WellBeingEvents, [](const WellBeingEvent& event) { return event.m_TimeLeft <= 0; });
  // Expired events were removed above, before this loop. An event of 1 second at 0.5 seconds per
  // frame counts in two frames, reaches 0 in the second and is removed in the third. One with a
  // duration of 0 is removed before it counts.
  for (WellBeingEvent& event : m_WellBeingEvents) {
    event.m_TimeLeft -= elapsedTime;
    m_WellBeing += event.m_Bonus;
  }

  if (GameWorld* world = GameWorld::GetInstance()) {
    if (m_DebugEnabled == eWellBeing) m_DebugString = DescribeWellBeing(parts);
    // This call is made in every debug mode, not just for the overlay, which only uses the
    // returned text.
    const std::string population = world->GetPeopleManager().ProcessPopulationAdjustment(m_DebugEnabled == ePopulation);
    if (m_DebugEnabled == ePopulation) m_DebugString = population;
  }
}

// ---- the frame ----

void StatsManager::Process() {
  // Before that the bands, modifiers and baseline are still 0 and would give a meaningless
  // wellbeing.
  if (!m_Deserialised) return;
  const float delta = Clock::GetDelta();
  if (const GameWorld* world = GameWorld::GetInstance(); world && world->IsFullyLoaded()) {
    StepPlayTime();
    StepWellBeing(delta);
  }
  // The alert timer also runs while the world is still loading.
  m_WellBeingUpdateNotifTimer -= delta;
  AchievementManager::Instance().ReportProgressIfRequired();
}

void StatsManager::StepPlayTime() {
  const int64_t now = GameClock::GetGameTime();
  const int today = int(GameClock::GetGameDay());
  // A negative value marks the first step after loading. If the clock has gone back, counting also
  // restarts from now, so that no negative time is added.
  if (m_LastGameTimeUpdateThisSession < 0 || m_LastGameTimeUpdateThisSession > now)
    m_LastGameTimeUpdateThisSession = now;
  if (m_LastGameDayUpdate < 0) m_LastGameDayUpdate = today;
  // Any other day clears today's play time, also an earlier one. This covers a save from a
  // previous day, whose seconds are loaded first and cleared here.
  if (m_LastGameDayUpdate != today) {
    m_LastGameDayUpdate = today;
    ResetTodayBasedStats();
  }
  // Time is added in steps of at least 2 seconds. Returning without moving the last update loses
  // nothing: after an update at 100, time 101 is skipped and time 102 adds 2.
  if (now - m_LastGameTimeUpdateThisSession < 2) return;
  IncrementTimeStats(toInt(double(now - m_LastGameTimeUpdateThisSession)));
  m_LastGameTimeUpdateThisSession = now;
}

void StatsManager::IncrementTimeStats(int seconds) {
  // Adding as double keeps the sum itself from overflowing an int.
  m_SecondsPlayedToday = toInt(double(m_SecondsPlayedToday) + seconds);
}

void StatsManager::StepWellBeing(float delta) {
  // Must be taken before CalculateWellBeing overwrites the value, as AlertLevelChange compares the
  // two.
  const float previous = m_WellBeing;
  CalculateWellBeing(delta);
  // Neither Reset nor DeSerialize clears the flag, so reaching 100 again after a drop is not
  // counted a second time.
  if (m_WellBeing >= 100 && !m_MaxedWellbeingThisSession) {
    m_MaxedWellbeingThisSession = true;
    AddToStat(StatID_MaxWellbeingThisSession, 1);
  }
  // The first calculation after loading only enables the alerts.
  if (m_WellbeingNotificationReady && m_WellBeingUpdateNotifTimer <= 0)
    AlertLevelChange(previous);
  else
    m_WellbeingNotificationReady = true;
}

void StatsManager::AlertLevelChange(float previous) {
  const auto* before = CampFireDatabase::Instance().GetLevelData(previous);
  const auto* now = CampFireDatabase::Instance().GetLevelData(m_WellBeing);
  // A value without level data raises no alert, and neither does a change within the same level.
  // The timer is not restarted in these cases.
  if (!before || !now || before->m_ID == now->m_ID) return;

  m_WellBeingUpdateNotifCount++;
  // The first alert sets 35 seconds, the second 40, the third 45.
  m_WellBeingUpdateNotifTimer = 30 + 5 * m_WellBeingUpdateNotifCount;  // seconds; longer after each alert
  CampFire* fire = CampFire::GetInstance();
  // Below level 3 the player sees no alert, but the timer and the analytics event work the same.
  if (fire && Economy::Instance().XpLevelTruncated() >= 3)
    GameAlertManager::Instance().AddAlert(m_WellBeing > previous ? "Alert_WellBeingUp" : "Alert_WellBeingDown", fire);

  AnalyticsEvent event("wellbeingLevelChanged");
  event.SetParameter("wellbeingLevel", now->m_Index);
  Analytics::Instance().RecordEvent(event);
}

// ---- saving ----

void StatsManager::Reset() {
  // Clears without announcing anything. Today's play time and the values read from the settings
  // stay.
  m_NumericStats.Clear();
  m_NumericStatsThisSession.Clear();
  m_WellBeingEvents.clear();
}

void StatsManager::ResetByBuilding() {
  m_NumericStatByBuildingId.Clear();
  m_NumericStatByBuildingTag.Clear();
}

static Json write(const OrderedMap<float>& counters) {
  Json object = Json::Object();
  for (const auto& [id, value] : counters) object.Set(id, value);
  return object;
}

static void read(OrderedMap<float>& counters, const Json& object) {
  // Without a saved object the counters keep their present values instead of being emptied.
  if (!object.IsObject()) return;
  counters.Clear();
  for (const auto& [id, value] : object.Members()) counters[id.AsText()] = value.AsFloat();
}

void StatsManager::Serialize(Json& object) const {
  // The totals are saved as two arrays in which the same position belongs together, unlike the
  // counters by building, which are saved as objects.
  Json keys = Json::Array(), values = Json::Array();
  for (const auto& [id, value] : m_NumericStats) {
    keys.Add(id);
    values.Add(value);
  }
  object.Set("LastGameDayUpdate", m_LastGameDayUpdate);
  object.Set("SecondsPlayedToday", m_SecondsPlayedToday);
  object.Set("NumericStatsKeys", std::move(keys));
  object.Set("NumericStatsValues", std::move(values));
  object.Set("NumericStatsByBuildingId", write(m_NumericStatByBuildingId));
  object.Set("NumericStatsByBuildingTag", write(m_NumericStatByBuildingTag));
}

void StatsManager::DeSerialize(const Json& data) {
  // Keeps the jump from the old wellbeing to that of the loaded game from raising an alert.
  m_WellbeingNotificationReady = false;
  m_Deserialised = true;
  m_NumericStatsThisSession.Clear();
  // The settings are copied here, so later changes of these values take effect only with the next
  // load.
  m_Repair.Read("WB_REPAIR_PERCENT_BAND_", "WB_REPAIR_MODIFIER_BAND_");
  m_AllocatedPeople.Read("WB_ALLOCATED_PEOPLE_PERCENT_BAND_", "WB_ALLOCATED_PEOPLE_MODIFIER_BAND_");
  m_SecondsPlayed.Read("WB_SECONDS_PLAYED_TODAY_BAND_", "WB_SECONDS_PLAYED_TODAY_MODIFIER_BAND_");
  const SettingsDatabase& settings = SettingsDatabase::Instance();
  m_BlockedPersonModifier = settings.GetFloatSetting("WB_PEOPLE_BLOCKED_MODIFIER_PER_PERSON");
  m_GatherAtFireBonus = settings.GetFloatSetting("WB_GATHER_AT_FIRE_BONUS");
  m_BaseLineWellbeing = settings.GetFloatSetting("WB_BASELINE");

  // Makes StepPlayTime start from the current time, so the time between two sessions does not
  // count as played.
  m_LastGameTimeUpdateThisSession = -1;
  m_SecondsPlayedToday = data["SecondsPlayedToday"].AsInt();
  // Without a saved day the present value stays.
  m_LastGameDayUpdate = data["LastGameDayUpdate"].AsInt(m_LastGameDayUpdate);
  const Json &keys = data["NumericStatsKeys"], &values = data["NumericStatsValues"];
  if (keys.IsArray() && values.IsArray()) {
    m_NumericStats.Clear();
    // Runs over the keys and takes the value at the same position, which relies on Serialize
    // writing both arrays with equal length.
    for (size_t i = 0; i < keys.Size(); i++) m_NumericStats[keys[i].AsText()] = values[i].AsFloat();
  }
  read(m_NumericStatByBuildingId, data["NumericStatsByBuildingId"]);
  read(m_NumericStatByBuildingTag, data["NumericStatsByBuildingTag"]);
}

// ---- for developers ----

void StatsManager::DBGToggleDebug() {
  // Cycles from off to wellbeing to population and back to off. The names below must follow the
  // order of DebugMenuMode.
  m_DebugEnabled = DebugMenuMode((m_DebugEnabled + 1) % eNum);
  constexpr const char* names[] = {"Off", "Wellbeing", "Population"};
  m_DebugToggleMenuEntry->m_Title = std::string("Debug:\n") + names[m_DebugEnabled];
  // Otherwise the overlay would show the text of the previous mode until the next calculation.
  m_DebugString.clear();
}

void StatsManager::OnGui() {
  if (m_DebugEnabled == eOff) return;
  const float width = float(ImmediateGui::GetWidth()), height = float(ImmediateGui::GetHeight());
  const int fontSize = int(float(Kiv::DebugMenu::Instance().GetOverlayFontSize()) * 0.75f);
  ImmediateGui::DrawLabel({width * 0.4f, height * 0.29f, width * 0.6f, height * 0.5f}, m_DebugString, float(fontSize),
                          ImmediateGui::eUpperRight);
}

std::string StatsManager::DescribeWellBeing(const Parts& parts) const {
  // Needs a world. CalculateWellBeing, which calls this, checks for one first and has already
  // added the event bonuses.
  const PeopleManager& people = GameWorld::GetInstance()->GetPeopleManager();
  Report report;
  report.Line("Population:", people.GetPopulationCount(), "/", people.GetPopCap());
  report.Line("WELL BEING : ", m_WellBeing);
  // The health is a share, so 0.875 is shown as 87 percent.
  report.Line(" BuildingHealth:", toInt(parts.health * 100), "% repairModifier:", parts.repair);
  report.Line(" WeatherMod:", parts.weather);
  report.Line(" PeopleBusy:", parts.busy * 100, "% peopleModifier:", parts.people);
  report.Line(" PeopleBlocked:", parts.blockedPeople, " blockedMod:", parts.blocked);
  report.Line(" SecondsPlayedToday:", m_SecondsPlayedToday, " timeModifier:", parts.playTime);
  report.Line(" GatherAtFire:", parts.isGathering, " Mod:", parts.fire);
  for (const WellBeingEvent& event : m_WellBeingEvents)
    report.Line(" EVENT-", event.m_ID, ":", event.m_Bonus, " TimeLeft:", toInt(event.m_TimeLeft));
  return report.GetText();
}

void StatsManager::DebugLogBudgetReport() const {
  std::string report = "OVER BUDGET REPORT";
  // Builds a single log entry, with the assets sorted by name.
  for (const auto& [asset, details] : m_OverBudgetMap) report += "\n" + asset + ":" + details;
  logInfo(report);
}
