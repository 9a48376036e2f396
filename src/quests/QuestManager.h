#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "quests/UIElement.h"
#include "quests/types/QuestType.h"

class Json;

// The camp's wishes and the lessons of the first days.
class QuestManager {
 public:
  static QuestManager& Instance();

  void Process();  // once a frame, from the first one on
  void SetUpdatesEnabled(bool enabled);
  bool ShouldShowLoading() const;

  const std::vector<std::shared_ptr<QuestType>>& GetActiveQuests() const;
  void RefreshQuests();  // tops them up at the next update
  int GetDaysSinceLastQuestCompleted() const;

  bool IsQuestComplete(std::string_view id) const;
  bool IsTutorialQuestComplete(std::string_view id) const;
  bool IsTutorialHarvestQuestActive() const;
  bool GetElementVisibility(UIElement element) const;
  bool IsNonInteractiveMode() const;
  void SetNonInteractiveMode(bool nonInteractive);
  std::string GetQuestChatterTag() const;       // "" when no lesson has one
  std::string GetQuestBuildingFocusId() const;  // likewise

  bool HasMessageBeenSeen(std::string_view tag) const;
  void TagMessageSeen(std::string_view tag);

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
  void Reset();
  void ResetTutorial();
  void SkipTutorial();
  void Unload();

 private:
  QuestManager() = default;
  std::vector<std::shared_ptr<QuestType>> m_activeQuests;
  std::vector<std::string> m_seenMessages;
};
