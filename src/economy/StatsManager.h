/*
 * Offers one shared object through which game code reports events and reads counters, the
 * wellbeing and today's play time. DeSerialize must be called before Process has an effect, even
 * for a new game, because it also fetches the settings. The counters live in four separate maps:
 * totals, this session, by building and by group. Parts carries the result of FindParts both to
 * the sum and to the developer overlay, so both show the same frame.
 */
#pragma once
#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/Singleton.h"
#include "core/framework/debug/DebugMenu.h"
#include "engine/objects/Ref.h"

class Building;
class Json;

// Counts events of the game, and calculates the wellbeing of the camp: a number that depends on the state of the
// buildings, the weather, the share of busy villagers and recent events.
class StatsManager : public Singleton<StatsManager> {
 public:
  // The values are indices into the table of bonuses in the source file and must match the order
  // of its rows.
  enum WellBeingEventId {
    eLevelUp = 0,
    ePopulationIncrease = 1,
    ePopulationDecrease = 2,
    eQuestComplete = 3,
    eItemHarvest = 4,
    eScavengeHarvest = 5,
    eCraftComplete = 6,
    eBuildingUpgradeComplete = 7,
    eStoreFullMessageSeen = 8,
    eProductionCancelled = 9
  };
  // eNum is no mode but their number, which DBGToggleDebug uses to wrap around.
  enum DebugMenuMode { eOff = 0, eWellBeing = 1, ePopulation = 2, eNum = 3 };

  // The texts of these ids are also the keys in the saved game. If one is changed, its saved total
  // stays behind under the old key and counting starts at 0.
  static constexpr const char* StatID_LevelUp = "LevelUp";
  static constexpr const char* StatID_PopulationIncrease = "PopulationIncrease";
  static constexpr const char* StatID_PopulationDecrease = "PopulationDecrease";
  static constexpr const char* StatID_QuestComplete = "QuestComplete";
  static constexpr const char* StatID_QuestCanceled = "QuestCanceled";
  static constexpr const char* StatID_ItemHarvest = "ItemHarvest";
  static constexpr const char* StatID_ScavengeHarvest = "ScavengeHarvest";
  static constexpr const char* StatID_CraftComplete = "CraftComplete";
  // The text differs from the name of the constant, so code and data that refer to the stat by
  // text must use the text.
  static constexpr const char* StatID_BuildingOrUpgradeComplete = "BuildingUpgradeComplete";
  static constexpr const char* StatID_StoreFullMessageSeen = "StoreFullMessageSeen";
  static constexpr const char* StatID_ProductionCancelled = "ProductionCancelled";
  // This id and those below have no row in the table of bonuses, so counting them does not change
  // the wellbeing.
  static constexpr const char* StatID_StartRepair = "StartRepair";
  static constexpr const char* StatID_RepairComplete = "RepairComplete";
  static constexpr const char* StatID_ItemCrafted = "ItemCrafted";
  static constexpr const char* StatID_UpgradeComplete = "UpgradeComplete";
  static constexpr const char* StatID_BuildingPurchased = "BuildingPurchased";
  static constexpr const char* StatID_AchievementClaimed = "AchivementClaimed";
  static constexpr const char* StatID_ObstacleRemoved = "ObstacleRemoved";
  static constexpr const char* StatID_SpaceCleared = "SpaceCleared";
  static constexpr const char* StatID_SeasonComplete = "SeasonComplete";
  static constexpr const char* StatID_WeatherEventComplete = "WeatherEventComplete";
  // Raised by StepWellBeing when the wellbeing first reaches 100. As the total is saved, it grows
  // over several sessions.
  static constexpr const char* StatID_MaxWellbeingThisSession = "MaxWellbeingSession";

  // ---- counters; each change triggers GAME_EVENT_STAT_UPDATED ----
  void AddToStat(const std::string& id, float amount, const Ref<Building>& building = {});
  // Called directly, it leaves the total and the session counter unchanged; AddToStat updates
  // those as well.
  void AddToStatByBuilding(const std::string& id, float amount, const Building& building);
  void SetStat(const std::string& id, float amount);
  float GetStat(std::string_view id) const;
  float GetThisSesssionStat(std::string_view id) const;
  // Stores the amount under "RES_" plus the item id, so GetStat finds it only with that prefix.
  void AddToResourceCollectedStat(const std::string& itemId, float amount, const Ref<Building>& building);
  float GetResourceCollectedStat(const std::string& itemId) const;
  float GetThisSesssionResourceCollectedStat(const std::string& itemId) const;
  void AddToCraftedStat(const std::string& produceId, float amount, const Ref<Building>& building);

  // ---- wellbeing ----
  void OnWellBeingEvent(WellBeingEventId event);
  // The result of the last calculation, and 0 before the first. It may exceed 100.
  float GetWellBeing() const { return m_WellBeing; }
  int GetTimePlayedToday() const { return m_SecondsPlayedToday; }
  void ResetTodayBasedStats() { m_SecondsPlayedToday = 0; }
  void IncrementTimeStats(int seconds);
  void CalculateWellBeing(float elapsedTime);

  void Process();  // once a frame
  void OnGui();    // the overlay for developers
  void Reset();
  void ResetByBuilding();  // the counters by building and by group, which Reset keeps
  void Serialize(Json& object) const;
  void DeSerialize(const Json& data);

  // Keeps one entry per asset; a later report replaces the earlier details.
  void ReportOverBudgetAsset(const std::string& asset, const std::string& details) { m_OverBudgetMap[asset] = details; }
  void DebugLogBudgetReport() const;
  void DBGToggleDebug();

 private:
  // The constructor is private, so the base class needs this access to create the object.
  friend class Singleton<StatsManager>;
  StatsManager();

  // Each pair of setting names must exist with the endings 0 to 4. A larger number needs more
  // settings.
  static constexpr size_t kBands = 5;
  struct Bands {
    // Entries at the same index belong together. Both arrays start with zeros, so Find gives 0
    // until Read has run.
    std::array<float, kBands> ranges{}, modifiers{};
    void Read(const std::string& rangeKey, const std::string& modifierKey);
    float Find(float value) const;  // the modifier of the last range whose start the value has reached
  };
  // The id only labels the line in the overlay. The time left is in seconds and falls with each
  // calculation.
  struct WellBeingEvent {
    std::string m_ID;
    float m_Bonus = 0, m_TimeLeft = 0;
  };
  using Counters = OrderedMap<float>;
  void StepPlayTime();
  void StepWellBeing(float delta);
  void AlertLevelChange(float previous);
  // The components of the wellbeing, which the overlay also shows.
  struct Parts {
    // health and busy are shares that serve to look up repair and people. The other six values are
    // added to the wellbeing.
    float health = 0, repair = 0, weather = 0, busy = 0, people = 0, blocked = 0, playTime = 0, fire = 0;
    int blockedPeople = 0;
    bool isGathering = false;
  };
  Parts FindParts() const;
  std::string DescribeWellBeing(const Parts& parts) const;

  std::vector<WellBeingEvent> m_WellBeingEvents;
  Counters m_NumericStats, m_NumericStatsThisSession, m_NumericStatByBuildingId, m_NumericStatByBuildingTag;
  DebugMenuMode m_DebugEnabled = eOff;
  std::string m_DebugString;
  // Here and for the day below, -1 means that no time has been noted yet.
  int64_t m_LastGameTimeUpdateThisSession = -1;
  int m_LastGameDayUpdate = -1;
  int m_SecondsPlayedToday = 0;
  float m_WellBeing = 0;
  // Looked up by the health share of the buildings, the share of busy villagers, and the seconds
  // played today.
  Bands m_Repair, m_AllocatedPeople, m_SecondsPlayed;
  std::map<std::string, std::string> m_OverBudgetMap;
  float m_BlockedPersonModifier = 0, m_GatherAtFireBonus = 0, m_BaseLineWellbeing = 0;
  // Only the last flag goes back to false with each load; the other two stay true once set.
  bool m_Deserialised = false, m_MaxedWellbeingThisSession = false, m_WellbeingNotificationReady = false;
  // The first alert can come only after 30 seconds of processing. The count lengthens the later
  // pauses.
  float m_WellBeingUpdateNotifTimer = 30, m_WellBeingUpdateNotifCount = 0;
  Kiv::DebugMenu::Entry m_DebugToggleMenuEntry;
};
