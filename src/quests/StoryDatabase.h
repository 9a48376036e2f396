#pragma once
#include <map>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"
#include "engine/objects/Ref.h"

class Building;
class Json;

// What the narrator tells when the player has reached a level, or when a building has.
struct StoryMessageData {
  int m_Level = -1;
  std::string m_BuildingFocus;          // the camera turns to this building; may be empty
  float m_FocusHeight = 0;              // how far above the building's foot it looks, in world units
  int m_BuildingLevel = 0;              // if set, the story waits until that building has reached this level
  std::string m_SkipIfComplete;         // the lesson after which the story has nothing new to say; may be empty
  bool m_AsksForTap = false;            // the last message asks the player to tap that building
  std::vector<std::string> m_Messages;  // as the banner parses them: "Tag:location:seconds"

  std::string GetId() const;  // in saves: "4" for a level, "Kitchen;1" for a building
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
  void OnLevelUp(int level) { m_LevelUpStory = GetStoryForLevel(level); }
  // The stories that have not begun. The game may close before their moment comes; they are then told after the next
  // start.
  Json SerializeOwedStories() const;
  void DeSerializeOwedStories(const Json& ids);
  bool IsTelling() const { return m_State != eIdle; }
  bool HasStory() const { return !m_WaitingStories.empty() || IsTelling(); }
  void DropStories();  // the one being told, and those that are owed

 private:
  void ParseRow(const CSVRow& entry) override;
  const StoryMessageData* FindStory(std::string_view id) const;
  void OnLevelUpClosed();
  void Begin(const StoryMessageData& story);
  void TellStory();
  void EndStory();              // frees the camera and the letterbox
  Building* FindFocus() const;  // the current story's building; null when it has none or it does not stand

  std::map<int, StoryMessageData> m_MessageData;
  std::vector<StoryMessageData> m_BuildingStories;
  const StoryMessageData* m_LevelUpStory = nullptr;       // begins when the level-up screen closes
  std::vector<const StoryMessageData*> m_WaitingStories;  // each begins as soon as a popup would be allowed
  const StoryMessageData* m_CurrentStory = nullptr;
  State m_State = eIdle;
};
