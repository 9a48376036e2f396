#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "economy/PeopleManager.h"

// What villagers say, in their bubbles and in the list of people. The table is read once;
// which stories were told already is remembered with the quests.
class CharacterMessageDatabase : public GameTable<CharacterMessageDatabase> {
 public:
  static constexpr const char* kName = "Quests.CharacterMessages";
  struct CharacterMessageData {
    std::string m_TextTag;                        // the phrase
    int m_CharacterMood = 0;                      // of the camp
    std::string m_BuildingID, m_HarvestActionID;  // where and at what the speaker works
    std::string m_WeatherID;
    int m_XPLevelMin = 0, m_XPLevelMax = 0;  // both included
    bool m_IsStory = false;                  // told once
    // These count for stories only.
    std::string m_ExcludeBuildingID;       // the story is skipped once this building exists
    std::string m_PreRequisiteBuildingID;  // no line depends on it
    std::string m_SkipIfQuestIDComplete, m_RequireQuestComplete;
  };

  // What fits best; "" when there is nothing to say. Telling a story uses it up.
  std::string GetMessage(const PeopleManager::Person& person) const;
  std::string GetStoryMessage(const PeopleManager::Person& person) const;

 private:
  using Messages = std::vector<std::shared_ptr<const CharacterMessageData>>;
  void ParseRow(const CSVRow& entry) override;
  std::vector<const CharacterMessageData*> GetSmallTalk(const PeopleManager::Person& person) const;

  // In the order of the table. A line stands in every list that it fits.
  Messages m_IdleMessages, m_BuildingMessages, m_HarvestMessages, m_WeatherMessages, m_StoryMessage;
};
