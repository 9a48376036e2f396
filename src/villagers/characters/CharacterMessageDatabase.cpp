/*
 * Picks the line that a villager says. ParseRow sorts the table's rows into lists by the
 * conditions they name, and GetMessage goes through the sources in order: an introduction, a story
 * line, a quest hint, then a random pick from the lines that fit the moment. Mood, weather, work
 * and level are read afresh from the other managers at each call. The choice of a story line is
 * recorded in the quest manager, so asking for a message can change what the next call returns.
 */
#include "villagers/characters/CharacterMessageDatabase.h"

#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/StatsManager.h"
#include "economy/TechTree.h"
#include "engine/base/Random.h"
#include "quests/QuestManager.h"
#include "world/Building.h"
#include "world/CampFireDatabase.h"
#include "world/WeatherManager.h"

using Message = CharacterMessageDatabase::CharacterMessageData;

void CharacterMessageDatabase::ParseRow(const CSVRow& entry) {
  const auto message = std::make_shared<CharacterMessageData>();
  message->m_TextTag = entry.GetString("TEXTTAG");
  message->m_CharacterMood = entry.GetInteger("CHARACTER_MOOD");
  message->m_BuildingID = entry.GetString("BUILDING_ID");
  message->m_HarvestActionID = entry.GetString("HARVEST_ACTION_ID");
  message->m_WeatherID = entry.GetString("WEATHER_ID");
  message->m_XPLevelMin = entry.GetInteger("XP_LEVEL_MIN");
  message->m_XPLevelMax = entry.GetInteger("XP_LEVEL_MAX");
  message->m_IsStory = entry.GetBool("STORY_CHATTER");
  message->m_ExcludeBuildingID = entry.GetString("EXCLUDE_BUILDING");
  message->m_PreRequisiteBuildingID = entry.GetString("PRE_REQUISITE_BUILDING");
  message->m_SkipIfQuestIDComplete = entry.GetString("SKIP_QUEST_ID");
  message->m_RequireQuestComplete = entry.GetString("PRE_REQUISITE_QUEST");

  const bool isForWork = !message->m_BuildingID.empty(), isForAction = !message->m_HarvestActionID.empty(),
             isForWeather = !message->m_WeatherID.empty();
  // Outside story lines the conditions are alternatives: a row that names both a building and a
  // weather is in both lists, and either match is enough to use it.
  if (!isForWork && !isForAction && !isForWeather) m_IdleMessages.push_back(message);
  if (isForWork) m_BuildingMessages.push_back(message);
  if (isForAction) m_HarvestMessages.push_back(message);
  if (isForWeather) m_WeatherMessages.push_back(message);
  if (message->m_IsStory) m_StoryMessage.push_back(message);
}

// With a minimum of 3 and a maximum of 5, levels 3, 4 and 5 fit. A row that has 0 for both fits
// level 0 only.
static bool fitsLevel(const Message& message) {
  const int level = Economy::Instance().XpLevelTruncated();
  return level >= message.m_XPLevelMin && level <= message.m_XPLevelMax;
}

std::string CharacterMessageDatabase::GetMessage(const PeopleManager::Person& person) const {
  // This comes before the story lines, so a villager who has yet to be introduced does not use one
  // up.
  if (!person.m_RevealedInGame) return phraseWith("NewPersonIntro", {person.Name()});
  if (const std::string story = GetStoryMessage(person); !story.empty()) return story;
  if (const std::string lesson = QuestManager::Instance().GetQuestChatterTag(); !lesson.empty()) return phrase(lesson);
  const auto lines = GetMatchingLines(person);
  return lines.empty() ? "" : phrase(lines[size_t(Random::Range(0, int(lines.size())))]->m_TextTag);
}

// Lines about the weather take precedence over lines about the speaker's work, and those over all others.
std::vector<const Message*> CharacterMessageDatabase::GetMatchingLines(const PeopleManager::Person& person) const {
  const auto* camp = CampFireDatabase::Instance().GetLevelData(StatsManager::Instance().GetWellBeing());
  // Without data for the camp's well-being, only lines of mood 0 can match.
  const int mood = camp ? camp->m_CharacterMood : 0;
  // The pointers belong to the message lists, so the result must not outlive them.
  std::vector<const Message*> lines;
  const auto add = [&](const Messages& messages, auto fits) {
    for (const auto& message : messages)
      if (message->m_CharacterMood == mood && fitsLevel(*message) && fits(*message)) lines.push_back(message.get());
  };
  if (const auto* weather = WeatherManager::Instance().GetCurrentWeather())
    add(m_WeatherMessages, [&](const Message& message) { return message.m_WeatherID == weather->m_ID; });
  // Building and harvest lines are pooled, so that neither kind hides the other. A villager
  // without work goes on to the idle lines.
  if (const Building* work = person.GetAllocatedBuilding().Get(); work && lines.empty()) {
    add(m_BuildingMessages, [&](const Message& message) { return message.m_BuildingID == work->GetDatabaseID(); });
    const std::string action = work->GetHarvestAction();
    add(m_HarvestMessages, [&](const Message& message) { return message.m_HarvestActionID == action; });
  }
  if (lines.empty()) add(m_IdleMessages, [](const Message&) { return true; });
  return lines;
}

// Takes the first unsaid line in table order whose conditions all hold, unlike GetMatchingLines,
// where one is enough. Mood and weather are not considered here.
std::string CharacterMessageDatabase::GetStoryMessage(const PeopleManager::Person& person) const {
  QuestManager& quests = QuestManager::Instance();
  const Building* work = person.GetAllocatedBuilding().Get();
  // Without work both ids are empty, so a story line that names a building does not fit an
  // unemployed villager.
  const std::string workID = work ? work->GetDatabaseID() : "", action = work ? work->GetHarvestAction() : "";
  const auto stands = [](const std::string& id) { return TechTree::Instance().GetBuildingCount(id) > 0; };
  const auto isDone = [&](const std::string& quest) { return quests.IsQuestComplete(quest); };
  // An empty condition always holds.
  const auto holds = [](const std::string& id, auto test) { return id.empty() || test(id); };
  for (const auto& story : m_StoryMessage) {
    if (quests.HasMessageBeenSeen(story->m_TextTag) || !fitsLevel(*story)) continue;
    if (!holds(story->m_BuildingID, [&](auto& id) { return id == workID; })) continue;
    if (!holds(story->m_HarvestActionID, [&](auto& id) { return id == action && !stands(id); })) continue;
    if (!holds(story->m_ExcludeBuildingID, [&](auto& id) { return !stands(id); })) continue;
    if (!holds(story->m_SkipIfQuestIDComplete, [&](auto& id) { return !isDone(id); })) continue;
    if (!holds(story->m_RequireQuestComplete, isDone)) continue;
    // Marked before it is returned, so the next call moves on to a later story line.
    quests.TagMessageSeen(story->m_TextTag);
    return phrase(story->m_TextTag);
  }
  return "";
}
