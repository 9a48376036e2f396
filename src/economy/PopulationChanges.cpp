// Changes of the population, and a report about it for developers.
#include <algorithm>

#include "Kiv/SVG/text/DictionaryManager.h"
#include "core/framework/config/GameConfig.h"
#include "core/framework/time/GameClock.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/PopupGate.h"
#include "economy/Report.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "quests/QuestManager.h"
#include "screens/Pages.h"
#include "screens/popups/PopupData.h"
#include "world/WeatherManager.h"

// Rewarded villagers stay counted in Economy while something blocks popups, so a later call can
// still deliver them.
void PeopleManager::ProcessUnclaimedPeople() {
  // The result is a text; its first character is zero when nothing blocks.
  if (*whatBlocksPopups({Page::HUD, Page::Casino, Page::GetPeople})) return;
  const int waiting = Economy::Instance().UnclaimedPeopleRewards();
  if (waiting <= 0) return;
  // All who wait arrive as one increase: three villagers raise the season's count by one and cause
  // one notice.
  TriggerPopulationIncrease(waiting, true);
  Economy::Instance().SetUnclaimedPeopleRewards(0);
}

// Records the day and the season's count for the report, then creates the villagers. The count is
// of events, not of people, and the population cap is not checked here.
void PeopleManager::TriggerPopulationIncrease(int numPeople, bool showsPopup) {
  m_GameDayOfLastPopulationIncrease = int(GameClock::GetGameDay());
  m_NumPopulationIncreasesThisSeason++;
  CreatePeople(numPeople, true);
  if (showsPopup)
    queueNotice("PopulationIncreasePopupTitle",
                numPeople == 1 ? "PopulationIncreasePopupBody"
                               : phraseWith("PopulationIncreasePopupBodyMultiple", {std::to_string(numPeople)}));
  StatsManager::Instance().OnWellBeingEvent(StatsManager::ePopulationIncrease);
}

// Removes the first villager in list order who has no building. A carried load does not matter
// here, unlike in Person::IsAllocated.
bool PeopleManager::DespawnIdlePerson() {
  const auto idle = std::find_if(m_AllPeople.begin(), m_AllPeople.end(),
                                 [](const PersonPtr& person) { return !person->GetAllocatedBuilding(); });
  if (idle == m_AllPeople.end()) return false;
  (*idle)->m_IsDead = true;
  // The mark comes before the erasure because the iterator is invalid afterwards. The record is
  // shared, so others who hold it can still see that the villager is dead.
  m_AllPeople.erase(idle);
  return true;
}

void PeopleManager::TriggerPopulationDecrease() {
  // If everybody has a building, nobody leaves, and neither the day, the count nor a notice
  // changes.
  if (!DespawnIdlePerson()) return;
  m_GameDayOfLastPopulationDecrease = int(GameClock::GetGameDay());
  m_NumPopulationDecreasesThisSeason++;
  queueNotice("PopulationDecreasePopupTitle", "PopulationDecreasePopupBody");
  StatsManager::Instance().OnWellBeingEvent(StatsManager::ePopulationDecrease);
}

// ---- report for developers ----

std::string PeopleManager::ProcessPopulationAdjustment(bool processDebugString) {
  // Returns before the season is compared, so a change of season during a popup resets the counts
  // only at the first call that nothing blocks.
  if (const char* reason = whatBlocksPopups({Page::HUD}); *reason) return reason;
  if (const int season = int(WeatherManager::Instance().GetCurrentSeason()); season != m_CurrentPoplationSeason) {
    m_CurrentPoplationSeason = season;
    m_NumPopulationIncreasesThisSeason = m_NumPopulationDecreasesThisSeason = 0;
  }
  // The empty text has the same meaning as above: nothing blocks changes.
  if (!processDebugString) return "";

  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const StatsManager& stats = StatsManager::Instance();
  // Turns a count of this session into yes or no; one occurrence is enough.
  const auto happened = [&](const char* stat) { return stats.GetThisSesssionStat(stat) > 0; };
  const float wellbeing = stats.GetWellBeing();
  const int today = int(GameClock::GetGameDay()), population = GetPopulationCount(), free = GetAvailablePeopleCount();
  const int ups = m_NumPopulationIncreasesThisSeason, downs = m_NumPopulationDecreasesThisSeason;

  // The lines only show the conditions; none of them starts a change. Each ends in a boolean,
  // which Report writes as True or False.
  Report report;
  report.Line("Population UP:");
  const float minWellbeing = settings.GetFloatSetting("POPULATION_INCREASE_MIN_WELLBEING");
  report.Line(" Wellbeing ", wellbeing, " >= ", minWellbeing, " : ", wellbeing >= minWellbeing);
  // The cap itself is already full: 12 villagers with a cap of 12 give False.
  report.Line(" Population Space:", population < m_PopCap);
  // The day is -1 until the first increase, so a new record does not match a day counted from 0.
  report.Line(" No increases today:", m_GameDayOfLastPopulationIncrease != today);
  // This limit is read as a float, so the count is converted for the comparison. A limit of 2.5
  // gives True for 2 increases and False for 3.
  const float maxUps = settings.GetFloatSetting("MAX_INCREASES_PER_SEASON");
  report.Line(ups, " < ", maxUps, " pop increases this season:", maxUps > float(ups));
  report.Line(" Finished a craft this session:", happened(StatsManager::StatID_CraftComplete));
  report.Line(" Finished a water fetch this session:",
              stats.GetThisSesssionResourceCollectedStat(GameConfig::RESOURCE_ID_WATER) > 0);
  report.Line(" Started a repair this session:", happened(StatsManager::StatID_StartRepair));
  report.Line(" completed a quest this session:", happened(StatsManager::StatID_QuestComplete));
  const int minFree = settings.GetIntSetting("POPULATION_INCREASE_MIN_FREE_PEOPLE");
  report.Line(free, " >= ", minFree, " free people:", free >= minFree);

  report.Line("Population DOWN:");
  const int maxWellbeing = settings.GetIntSetting("POPULATION_DECREASE_MAX_WELLBEING");
  report.Line(" Wellbeing ", wellbeing, " < ", maxWellbeing, " : ", wellbeing < float(maxWellbeing));
  const int minPeople = settings.GetIntSetting("POPULATION_DECREASE_MIN_PEOPLE");
  // The comparison is strict: with a minimum of 5, a population of 5 gives False and 6 gives True.
  report.Line(" Population >:", minPeople, ":", population > minPeople);
  report.Line(" No deaths today:", m_GameDayOfLastPopulationDecrease != today);
  report.Line(" Someone idle:", free > 0);
  const int maxDowns = settings.GetIntSetting("MAX_DECREASES_PER_SEASON");
  report.Line(downs, " < ", maxDowns, " pop decreases this season:", downs < maxDowns);
  const int minDays = settings.GetIntSetting("MIN_DAYS_WITHOUT_QUESTS");
  const int days = QuestManager::Instance().GetDaysSinceLastQuestCompleted();
  // Strict as well: with a minimum of 3 days, the fourth day is the first to give True.
  report.Line(days, " Days since a quest >:", minDays, ":", days > minDays);
  return report.GetText();
}
