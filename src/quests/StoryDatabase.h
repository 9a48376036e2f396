#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "engine/objects/Ref.h"

// What the narrator tells when the player has reached a level, or when a building has.
struct StoryMessageData {
  int m_Level = -1;
  std::string m_BuildingFocus;          // the camera turns to this building; may be empty
  float m_FocusHeight = 0;              // how far above the building's foot it looks, in world units
  int m_BuildingLevel = 0;              // if set, the story waits until that building has reached this level
  std::string m_SkipIfComplete;         // the lesson after which the story has nothing new to say; may be empty
  std::vector<std::string> m_Messages;  // as the banner parses them: "Tag:location:seconds"
};

// Holds the stories, and tells one behind the letterbox when the level-up screen has closed or a building has grown.
class StoryDatabase : public GameTable<StoryDatabase>, public Referable {
 public:
  static constexpr const char* kName = "Quests.Story";
  enum State { eIdle = 0, eWaitingForLetterBox = 1, eWaitingForMessages = 2 };

  StoryDatabase();

  bool HasStoryForLevel(int level) const { return m_MessageData.contains(level); }
  const StoryMessageData* GetStoryForLevel(int level) const;  // null when there is none
  void OnBuildingComplete(std::string_view databaseId, int level);

  void Update();  // once a frame
  // The story of a new level is owed until it begins: the game may close while the level-up screen still shows. It is
  // then told at the next start, as soon as a popup would be allowed.
  void OweStoryOfLevel(int level, bool wasLevelUpShown) {
    m_OwedLevel = HasStoryForLevel(level) ? level : 0;
    m_IsOverdue = m_OwedLevel > 0 && wasLevelUpShown;
  }
  int GetOwedLevel() const { return m_OwedLevel; }  // 0 for none
  bool IsTelling() const { return m_State != eIdle; }
  bool HasStory() const { return m_IsOverdue || m_NextStory || IsTelling(); }  // also while one waits for its moment
  void DropStories();                                                          // the one told, and those that wait

 private:
  void ParseRow(const CSVRow& entry) override;
  void OnLevelUpClosed();
  void Begin(const StoryMessageData& story);
  void TellStory();
  void EndStory();  // frees the camera and the letterbox

  std::map<int, StoryMessageData> m_MessageData;
  std::vector<StoryMessageData> m_BuildingStories;
  int m_OwedLevel = 0;
  bool m_IsOverdue = false;                       // no level-up screen will lead to the owed story
  const StoryMessageData* m_NextStory = nullptr;  // waits until the player is back on the island
  const StoryMessageData* m_CurrentStory = nullptr;
  State m_State = eIdle;
};
