/*
 * Loads the narrator's stories from a table and tells them one at a time. A level's story normally
 * begins when the level-up screen closes, while building stories and postponed ones wait in a list
 * until a popup is allowed. Begin makes a story current, and Update then carries it through the
 * letterbox and its messages to EndStory, which frees the camera. The lists hold pointers to the
 * loaded rows, so the rows must all be parsed before the first story is queued; a later one could
 * move the building stories in memory.
 */
#include "quests/StoryDatabase.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "engine/files/Json.h"
#include "presentation/camera/CameraController.h"
#include "quests/QuestManager.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/Building.h"

std::string StoryMessageData::GetId() const {
  return m_BuildingLevel > 0 ? m_BuildingFocus + ";" + std::to_string(m_BuildingLevel) : std::to_string(m_Level);
}

StoryDatabase::StoryDatabase() {
  EventManager::Instance().RegisterForEvent({this, &StoryDatabase::OnLevelUpClosed},
                                            GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
}

void StoryDatabase::ParseRow(const CSVRow& entry) {
  StoryMessageData story{entry.GetInteger("Level"),
                         entry.GetString("BuildingFocus"),
                         entry.GetNumber("FocusHeight"),
                         entry.GetInteger("BuildingLevel"),
                         entry.GetString("SkipIfComplete"),
                         entry.GetBool("AsksForTap"),
                         {}};
  // The columns count from MSG1, and the first missing or empty one ends the story. With MSG3
  // empty, a text in MSG4 is never read.
  for (int n = 1;; n++) {
    const CSVValue* message = entry.GetValue("MSG" + std::to_string(n));
    if (!message || message->m_StringValue.empty()) break;
    story.m_Messages.push_back(message->m_StringValue);
  }
  // Rows with a building level are found by building and go into their own list, where several may
  // share a level. Of the others, the first row for a level wins.
  if (story.m_BuildingLevel > 0)
    m_BuildingStories.push_back(story);
  else if (!m_MessageData.emplace(story.m_Level, story).second)
    Kiv::Debug::LogError("Story: a second row for level ", story.m_Level, " is ignored");
}

const StoryMessageData* StoryDatabase::GetStoryForLevel(int level) const {
  const auto found = m_MessageData.find(level);
  return found == m_MessageData.end() ? nullptr : &found->second;
}

void StoryDatabase::OnLevelUpClosed() {
  if (Economy::Instance().IsLevelUpScreenDue()) return;  // the next level's screen follows, and then its story
  const StoryMessageData* story = GetStoryForLevel(Economy::Instance().XpLevelTruncated());
  if (!story) return;
  // With no message queued, the story starts at once, without the popup check that waiting stories
  // have to pass.
  if (MenuLayerMessage::GetMessageQueueCount() == 0) return Begin(*story);
  // The screen has interrupted a lesson's message, which the player reads first.
  std::erase(m_WaitingStories, story);
  // The story may already be waiting, for instance from a save, so the old entry was removed
  // first. Clearing m_LevelUpStory below keeps it from being saved twice.
  m_WaitingStories.push_back(story);
  m_LevelUpStory = nullptr;
}

// Only queues the story; Update begins it later. The level must match exactly, so a call with
// level 3 does not queue a story for level 2.
void StoryDatabase::OnBuildingComplete(std::string_view databaseId, int level) {
  for (const StoryMessageData& story : m_BuildingStories)
    if (story.m_BuildingFocus == databaseId && story.m_BuildingLevel == level) m_WaitingStories.push_back(&story);
}

// A story that has begun is not included, because Begin takes it off both places read here.
Json StoryDatabase::SerializeOwedStories() const {
  Json ids = Json::Array();
  if (m_LevelUpStory) ids.Add(m_LevelUpStory->GetId());
  for (const StoryMessageData* story : m_WaitingStories) ids.Add(story->GetId());
  return ids;
}

// A story that was waiting for the level-up screen returns as an ordinary waiting one, since that
// screen will not close again after a load. Ids without a row are dropped.
void StoryDatabase::DeSerializeOwedStories(const Json& ids) {
  m_LevelUpStory = nullptr;
  m_WaitingStories.clear();
  for (const auto& [index, id] : ids.Members())
    if (const StoryMessageData* story = FindStory(id.AsText())) m_WaitingStories.push_back(story);
}

// Compares with the output of GetId, so the id format is defined in one place. The two kinds
// cannot clash, as only building ids contain a semicolon.
const StoryMessageData* StoryDatabase::FindStory(std::string_view id) const {
  for (const auto& [level, story] : m_MessageData)
    if (story.GetId() == id) return &story;
  for (const StoryMessageData& story : m_BuildingStories)
    if (story.GetId() == id) return &story;
  return nullptr;
}

void StoryDatabase::Begin(const StoryMessageData& story) {
  m_CurrentStory = &story;
  std::erase(m_WaitingStories, &story);
  if (m_LevelUpStory == &story) m_LevelUpStory = nullptr;
  // The tap that earned the level may have selected a building, whose menu would stay open through the story.
  if (GameWorld* world = GameWorld::GetInstance()) world->CancelCurrentSelection();
  m_State = eWaitingForLetterBox;
}

void StoryDatabase::Update() {
  // Checked on every update, so a lesson finished during the wait still removes the story. One
  // that has already begun is told to its end.
  std::erase_if(m_WaitingStories, [](const StoryMessageData* story) {
    return QuestManager::Instance().IsQuestComplete(story->m_SkipIfComplete);
  });
  // The oldest waiting story goes first. Begin sets the state that the next test looks for, so the
  // letterbox is requested in the same frame.
  if (!m_WaitingStories.empty() && !IsTelling() && PlayerProfile::Instance().IsSafeToShowPopup())
    Begin(*m_WaitingStories.front());
  if (m_State == eWaitingForLetterBox) {
    MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance();
    // Asked again each frame until it returns true; only then are the messages queued.
    if (spotlight && spotlight->SetLetterBox(true)) TellStory();
  } else if (m_State == eWaitingForMessages && MenuLayerMessage::GetMessageQueueCount() == 0) {
    // Frees the camera and the letterbox before a building is opened. EndStory leaves
    // m_CurrentStory set, which the lines below still need.
    EndStory();
    CameraController* camera = CameraController::GetInstance();
    if (m_CurrentStory->m_AsksForTap && camera) camera->OpenTouchedBuilding(FindFocus());
  }
}

void StoryDatabase::TellStory() {
  for (const std::string& message : m_CurrentStory->m_Messages) MenuLayerMessage::ParseAndQueueMessage(message);
  // Without a building the camera stays where it is and only the messages are shown.
  if (const Building* focus = FindFocus())
    CameraController::GetInstance()->SetFocusOnLocation(
        true, focus->GetPosition() + Vector3(0, m_CurrentStory->m_FocusHeight, 0), false);
  m_State = eWaitingForMessages;
}

void StoryDatabase::DropStories() {
  m_LevelUpStory = nullptr;
  m_WaitingStories.clear();
  EndStory();
}

void StoryDatabase::EndStory() {
  // Without this check, DropStories would release the camera focus and the letterbox even when no
  // story holds them.
  if (!IsTelling()) return;
  m_State = eIdle;
  if (CameraController* camera = CameraController::GetInstance()) camera->SetFocusOnLocation(false);
  if (MenuLayer2DSpotlight* spotlight = MenuLayer2DSpotlight::GetInstance()) spotlight->SetLetterBox(false);
}

// Reads m_CurrentStory unchecked, so it may only be called once Begin has set it.
Building* StoryDatabase::FindFocus() const {
  const GameWorld* world = GameWorld::GetInstance();
  return world ? world->FindBuildingByID(m_CurrentStory->m_BuildingFocus) : nullptr;
}
