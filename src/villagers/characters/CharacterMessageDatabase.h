#pragma once
#include <memory>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "economy/Person.h"

// The lines that villagers say in their speech bubbles and in the list of villagers. Story lines come first, each of
// them once; the quest manager saves which ones have been said.
class CharacterMessageDatabase : public GameTable<CharacterMessageDatabase> {
 public:
  static constexpr const char* kName = "Quests.CharacterMessages";
  struct CharacterMessageData {
    std::string m_TextTag;
    int m_CharacterMood = 0;                      // the mood that the camp must have
    std::string m_BuildingID, m_HarvestActionID;  // where the speaker must work, and at what
    std::string m_WeatherID;
    int m_XPLevelMin = 0, m_XPLevelMax = 0;  // both included
    bool m_IsStory = false;
    // These conditions apply to story lines only.
    std::string m_ExcludeBuildingID;       // the line is skipped once this building exists
    std::string m_PreRequisiteBuildingID;  // not used by any selection
    std::string m_SkipIfQuestIDComplete, m_RequireQuestComplete;
  };

  // The best matching line, or "" without one. Returning a story line marks it as said.
  std::string GetMessage(const Person& person) const;
  std::string GetStoryMessage(const Person& person) const;

 private:
  using Messages = std::vector<std::shared_ptr<const CharacterMessageData>>;
  void ParseRow(const CSVRow& entry) override;
  std::vector<const CharacterMessageData*> GetMatchingLines(const Person& person) const;

  // In table order. A line is in every list whose condition it meets.
  Messages m_IdleMessages, m_BuildingMessages, m_HarvestMessages, m_WeatherMessages, m_StoryMessage;
};
