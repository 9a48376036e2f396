#include "quests/QuestManager.h"

#include <algorithm>

// STAND-IN: neutral answers until this class is built.
QuestManager& QuestManager::Instance() {
  static QuestManager instance;
  return instance;
}
void QuestManager::Process() {}
void QuestManager::SetUpdatesEnabled(bool) {}
bool QuestManager::ShouldShowLoading() const { return false; }
const std::vector<std::shared_ptr<QuestType>>& QuestManager::GetActiveQuests() const { return m_activeQuests; }
void QuestManager::RefreshQuests() {}
int QuestManager::GetDaysSinceLastQuestCompleted() const { return 0; }
bool QuestManager::IsQuestComplete(std::string_view) const { return true; }
bool QuestManager::IsTutorialQuestComplete(std::string_view) const { return true; }
bool QuestManager::IsTutorialHarvestQuestActive() const { return false; }
bool QuestManager::GetElementVisibility(UIElement) const { return true; }
bool QuestManager::IsNonInteractiveMode() const { return false; }
void QuestManager::SetNonInteractiveMode(bool) {}
std::string QuestManager::GetQuestChatterTag() const { return ""; }
std::string QuestManager::GetQuestBuildingFocusId() const { return ""; }
bool QuestManager::HasMessageBeenSeen(std::string_view tag) const {
  return std::find(m_seenMessages.begin(), m_seenMessages.end(), tag) != m_seenMessages.end();
}
void QuestManager::TagMessageSeen(std::string_view tag) {
  if (!HasMessageBeenSeen(tag)) m_seenMessages.emplace_back(tag);
}
void QuestManager::Serialize(Json&) const {}
void QuestManager::DeSerialize(const Json&) {}
void QuestManager::Reset() {}
void QuestManager::ResetTutorial() {}
void QuestManager::Unload() {}
void QuestManager::SkipTutorial() {}
