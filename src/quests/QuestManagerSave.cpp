// The QuestManager's section of the world save.
#include "core/framework/config/GameConfig.h"
#include "core/framework/data/SaveGameFormat.h"
#include "engine/files/Json.h"
#include "quests/QuestDatabase.h"
#include "quests/QuestManager.h"
#include "quests/StoryDatabase.h"
#include "quests/types/QuestType.h"
#include "world/CampFire.h"

namespace {

// Only the keys are written. Loading sets each listed id to true again.
Json writeIds(const OrderedMap<bool>& ids) {
  Json array = Json::Array();
  for (const auto& entry : ids) array.Add(entry.first);
  return array;
}

// Each entry carries the row's id beside the quest's own state, because loading needs the id to
// find the row before it can create the quest.
Json writeQuests(const QuestManager::Quests& quests) {
  Json array = Json::Array();
  for (const auto& quest : quests) {
    Json entry = Json::Object();
    entry.Set(SaveGameFormat::GetOptimisedID("ID"), quest->Data().m_Id);
    quest->Serialize(entry);
    array.Add(std::move(entry));
  }
  return array;
}

std::string readId(const Json& entry) { return SaveGameFormat::GetProperty(entry, "ID").AsText(); }

// The second Init derives the amounts from the saved level.
std::shared_ptr<QuestType> readQuest(const QuestData& row, const Json& entry) {
  std::shared_ptr<QuestType> quest = QuestManager::CreateQuest(row);
  quest->DeSerialize(entry);
  // Must follow DeSerialize, which restores the level. A quest created at level 7 keeps its level
  // 7 amounts when the player loads it at level 9.
  quest->Init(row, quest->CreatedAtLevel());
  return quest;
}

}  // namespace

// The switches for updates, the load screen and the letterbox are left out; they belong to the
// running session.
void QuestManager::Serialize(Json& object) const {
  const auto set = [&object](const char* key, Json value) {
    object.Set(SaveGameFormat::GetOptimisedID(key), std::move(value));
  };
  // Written as the numbers of the visible elements, so a mask with bits 0 and 2 set becomes the
  // list 0, 2. This is why the enum's numbers must stay fixed.
  Json mask = Json::Array();
  for (size_t element = 0; element < m_UIElementVisible.size(); element++)
    if (m_UIElementVisible[element]) mask.Add(element);
  Json discarded = Json::Array();
  for (const std::string& item : m_DiscardedItems) discarded.Add(item);

  set("seenMessages", writeIds(m_MessagesSeen));
  set("Active", writeQuests(m_ActiveQuests));
  set("DiscardedItems", std::move(discarded));
  set("Tutorial", writeQuests(m_ActiveTutorialQuests));
  set("Completed", writeIds(m_CompletedQuests));
  set("GameDayLastQuestCompleted", m_GameDayLastQuestCompleted);
  set("UIMask", std::move(mask));
  set("WeatherEnabled", m_IsTutorialWeatherEventComplete);
  set("StoryOwed", StoryDatabase::Instance().SerializeOwedStories());
}

// Adds to what is there instead of replacing it. Without a prior Unload, quests would appear twice
// and revealed elements of the old game would stay visible. The buildings must stand already
// because the camp fire is looked up below.
void QuestManager::DeSerialize(const Json& section) {
  const auto get = [&section](const char* key) -> const Json& { return SaveGameFormat::GetProperty(section, key); };
  LoadCampQuests(get("Active"));
  for (const auto& [name, item] : get("DiscardedItems").Members()) m_DiscardedItems.push_back(item.AsText());
  if (GameConfig::TUTORIAL_ENABLED) LoadTutorialQuests(get("Tutorial"));
  for (const auto& [name, id] : get("Completed").Members()) MarkComplete(id.AsText());
  // The default of -1 means that no completion has been recorded.
  m_GameDayLastQuestCompleted = get("GameDayLastQuestCompleted").AsInt(-1);
  // A value that is no number becomes -1 and is passed over, like numbers from eCount upwards, for
  // which the bitset would throw.
  for (const auto& [name, number] : get("UIMask").Members())
    if (const int element = number.AsInt(-1); element >= 0 && element < int(UIElement::eCount))
      m_UIElementVisible.set(size_t(element));
  m_IsTutorialWeatherEventComplete = section["WeatherEnabled"].AsBool(m_IsTutorialWeatherEventComplete);
  for (const auto& [name, tag] : section["seenMessages"].Members()) TagMessageSeen(tag.AsText());
  StoryDatabase::Instance().DeSerializeOwedStories(section["StoryOwed"]);

  // Versions without quests saved an empty section. A village of theirs that has a camp fire is past the tutorial.
  if (get("Completed").IsMissing() && CampFire::GetInstance()) SkipTutorial();

  // A saved board may have free slots, or lose entries whose rows no longer exist, so the next
  // update fills it.
  RefreshQuests();
  if (IsTutorialComplete()) m_ShouldShowLoading = false;
  // Comes last because the choice of steps depends on the completed ids and on the steps already
  // running.
  TopUpTutorialQuests();
}

// The cooldown is matched by its own id when the table has no such row. An entry with any other
// unknown id is dropped.
void QuestManager::LoadCampQuests(const Json& entries) {
  const QuestData& cooldown = QuestData::CooldownQuest();
  for (const auto& [name, entry] : entries.Members()) {
    const std::string id = readId(entry);
    const QuestData* row = QuestDatabase::Instance().GetCampfireQuestById(id);
    if (!row && id == cooldown.m_Id) row = &cooldown;
    if (row) m_ActiveQuests.push_back(readQuest(*row, entry));
  }
}

void QuestManager::LoadTutorialQuests(const Json& entries) {
  for (const auto& [name, entry] : entries.Members()) {
    const QuestData* row = QuestDatabase::Instance().GetTutorialQuestById(readId(entry));
    if (row) m_ActiveTutorialQuests.push_back(readQuest(*row, entry));
  }
}

// Puts the members back to their starting values, partly through Reset, so that DeSerialize can
// add to empty lists. With updates off, ShouldShowLoading returns true even though its own flag is
// cleared here.
void QuestManager::Unload() {
  m_IsUpdateEnabled = false;
  DropTutorialQuests();
  EndTutorialDisplay();
  Reset();
  m_CompletedQuests.Clear();
  m_UIElementVisible.reset();
  m_MessagesSeen.Clear();
  m_GameDayLastQuestCompleted = -1;
  m_ShouldShowLoading = m_IsNonInteractiveMode = m_IsTutorialWeatherEventComplete = false;
}
