// How villagers come and go.
#include <algorithm>
#include <charconv>

#include "Kiv/Menus/MenuRoot.h"
#include "Kiv/SVG/DictionaryManager.h"
#include "core/framework/GameClock.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "hud/MenuLayerHUDBuildMenu.h"
#include "quests/QuestManager.h"
#include "screens/Popups.h"
#include "world/WeatherManager.h"

// What keeps the interface from being quiet on one of these pages; "" when nothing does. Without an interface all is
// quiet.
static const char* whatDisturbs(std::initializer_list<std::string_view> pages) {
  const MenuRoot* menus = MenuRoot::Instance();
  if (!menus) return "";
  if (std::find(pages.begin(), pages.end(), menus->GetCurrentMenuName()) == pages.end()) return "must be on hud";
  if (menus->IsPopupShown()) return "close popups first";
  if (MenuLayerHUDBuildMenu::IsOpen()) return "close build menu first";
  return menus->IsChangingMenu() ? "is changing menu" : "";
}

static void showPopup(std::string title, std::string message) {
  MenuLayerGenericPopup::PopupData data;
  data.m_Title = std::move(title);
  data.m_Message = std::move(message);
  data.AddOption("OK", nullptr, "SVG/PNG/Lozenge_Button.png");
  MenuLayerGenericPopup::QueuePopup(std::move(data));
}

void PeopleManager::ProcessUnclaimedPeople() {
  if (*whatDisturbs({"HUD", "Casino", "GetPeople"})) return;
  const int waiting = Economy::Instance().UnclaimedPeopleRewards();
  if (waiting <= 0) return;
  TriggerPopulationIncrease(waiting, true);
  Economy::Instance().SetUnclaimedPeopleRewards(0);
}

void PeopleManager::TriggerPopulationIncrease(int numPeople, bool showsPopup) {
  m_GameDayOfLastPopulationIncrease = int(GameClock::GetGameDay());
  m_NumPopulationIncreasesThisSeason++;
  CreatePeople(numPeople, true);
  if (showsPopup)
    showPopup("PopulationIncreasePopupTitle",
              numPeople == 1 ? "PopulationIncreasePopupBody"
                             : phraseWith("PopulationIncreasePopupBodyMultiple", {std::to_string(numPeople)}));
  StatsManager::Instance().OnWellBeingEvent(StatsManager::ePopulationIncrease);
}

bool PeopleManager::DespawnIdlePerson() {
  const auto idle = std::find_if(m_AllPeople.begin(), m_AllPeople.end(),
                                 [](const PersonPtr& person) { return !person->GetAllocatedBuilding(); });
  if (idle == m_AllPeople.end()) return false;
  (*idle)->m_IsDead = true;
  m_AllPeople.erase(idle);
  DirtyPeopleAllocation();
  return true;
}

void PeopleManager::TriggerPopulationDecrease() {
  if (!DespawnIdlePerson()) return;
  m_GameDayOfLastPopulationDecrease = int(GameClock::GetGameDay());
  m_NumPopulationDecreasesThisSeason++;
  showPopup("PopulationDecreasePopupTitle", "PopulationDecreasePopupBody");
  StatsManager::Instance().OnWellBeingEvent(StatsManager::ePopulationDecrease);
}

// ---- the developers' report ----

static std::string text(float number) {
  char buffer[32];
  return std::string(buffer, std::to_chars(buffer, buffer + sizeof buffer, number).ptr);
}
static std::string text(bool yes) { return yes ? "True" : "False"; }

std::string PeopleManager::ProcessPopulationAdjustment(bool processDebugString) {
  if (const char* disturbance = whatDisturbs({"HUD"}); *disturbance) return disturbance;
  if (const int season = WeatherManager::Instance().GetCurrentSeason(); season != m_CurrentPoplationSeason) {
    m_CurrentPoplationSeason = season;
    m_NumPopulationIncreasesThisSeason = m_NumPopulationDecreasesThisSeason = 0;
  }
  if (!processDebugString) return "";

  const SettingsDatabase& settings = SettingsDatabase::Instance();
  const StatsManager& stats = StatsManager::Instance();
  const float wellbeing = stats.GetWellBeing();
  const int today = int(GameClock::GetGameDay()), population = GetPopulationCount(), free = GetAvailablePeopleCount();
  const int daysWithoutQuest = QuestManager::Instance().GetDaysSinceLastQuestCompleted();
  const int ups = m_NumPopulationIncreasesThisSeason, downs = m_NumPopulationDecreasesThisSeason;
  const float minWellbeing = settings.GetFloatSetting("POPULATION_INCREASE_MIN_WELLBEING");
  const float maxUps = settings.GetFloatSetting("MAX_INCREASES_PER_SEASON");
  const int minFree = settings.GetIntSetting("POPULATION_INCREASE_MIN_FREE_PEOPLE");
  const int maxWellbeing = settings.GetIntSetting("POPULATION_DECREASE_MAX_WELLBEING");
  const int minPeople = settings.GetIntSetting("POPULATION_DECREASE_MIN_PEOPLE");
  const int maxDowns = settings.GetIntSetting("MAX_DECREASES_PER_SEASON");
  const int minDays = settings.GetIntSetting("MIN_DAYS_WITHOUT_QUESTS");
  const auto happened = [&](const char* stat) { return text(stats.GetThisSesssionStat(stat) > 0); };
  const auto number = [](int value) { return std::to_string(value); };

  return "Population UP:"
         "\n Wellbeing " +
         text(wellbeing) + " >= " + text(minWellbeing) + " : " + text(wellbeing >= minWellbeing) +
         "\n Population Space:" + text(population < m_PopCap) +
         "\n No increases today:" + text(m_GameDayOfLastPopulationIncrease != today) + "\n" + number(ups) + " < " +
         text(maxUps) + " pop increases this season:" + text(maxUps > float(ups)) +
         "\n Finished a craft this session:" + happened(StatsManager::StatID_CraftComplete) +
         "\n Finished a water fetch this session:" + text(stats.GetThisSesssionResourceCollectedStat("Water") > 0) +
         "\n Started a repair this session:" + happened(StatsManager::StatID_StartRepair) +
         "\n completed a quest this session:" + happened(StatsManager::StatID_QuestComplete) + "\n" + number(free) +
         " >= " + number(minFree) + " free people:" + text(minFree <= free) +
         "\nPopulation DOWN:"
         "\n Wellbeing " +
         text(wellbeing) + " < " + number(maxWellbeing) + " : " + text(wellbeing < float(maxWellbeing)) +
         "\n Population >:" + number(minPeople) + ":" + text(minPeople < population) +
         "\n No deaths today:" + text(m_GameDayOfLastPopulationDecrease != today) +
         "\n Someone idle:" + text(free > 0) + "\n" + number(downs) + " < " + number(maxDowns) +
         " pop decreases this season:" + text(downs < maxDowns) + "\n" + number(daysWithoutQuest) +
         " Days since a quest >:" + number(minDays) + ":" + text(minDays < daysWithoutQuest);
}
