#pragma once
#include <bitset>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/framework/Singleton.h"
#include "engine/objects/Ref.h"
#include "quests/UIElement.h"

class Json;
class QuestData;
class QuestType;

// Runs the camp quests on the board and the steps of the tutorial. It keeps the board filled, starts each step when its
// prerequisite is complete, and remembers what is completed and which interface elements the tutorial has revealed.
//
// The implementation is split into QuestManager.cpp (the frame, the tutorial, queries), QuestManagerBoard.cpp (camp
// quests) and QuestManagerSave.cpp (the save section).
class QuestManager : public Singleton<QuestManager>, public Referable {
 public:
  using Quests = std::vector<std::shared_ptr<QuestType>>;

  void Update();  // once a frame, before the menus
  void SetUpdatesEnabled(bool enabled) { m_IsUpdateEnabled = enabled; }
  // The opening keeps the load screen up until it has placed the villagers.
  bool ShouldShowLoading() const { return m_ShouldShowLoading || !m_IsUpdateEnabled; }
  void SetShouldShowLoading(bool show) { m_ShouldShowLoading = show; }

  // ---- camp quests ----
  const Quests& GetActiveQuests() const { return m_ActiveQuests; }
  int TotalQuests() const { return int(m_ActiveQuests.size()); }
  void RefreshQuests() { m_AllowQuestRefresh = true; }  // fills the board at the next update
  // Puts a quest on top of the board unless it is there already. False when there is no such row.
  bool InjectQuest(std::string_view id);
  int GetDaysSinceLastQuestCompleted() const;
  static std::shared_ptr<QuestType> CreateQuest(const QuestData& row);
  static Quests DBGGetAllQuests();

  // ---- progress ----
  bool IsQuestComplete(std::string_view id) const { return m_CompletedQuests.Has(id); }
  bool IsTutorialComplete() const { return IsQuestComplete("TutorialComplete"); }
  // Also true for every id once the forced part of the tutorial is over, and when the tutorial is switched off.
  bool IsTutorialQuestComplete(std::string_view id) const;
  bool IsTutorialWeatherQuestComplete() const { return m_IsTutorialWeatherEventComplete; }

  // ---- the running tutorial steps ----
  const Quests& GetActiveTutorialQuests() const { return m_ActiveTutorialQuests; }
  bool IsTutorialHarvestQuestActive() const;
  bool IsTutorialQuestBoardQuestActive() const;
  // Starts a completed step again, because the player has undone its result.
  void RepeatTutorialQuest(std::string_view id);
  const std::string& GetQuestChatterTag() const;       // empty when no step has one
  const std::string& GetQuestBuildingFocusId() const;  // empty when no step has one

  // ---- what the player may see and touch ----
  bool GetElementVisibility(UIElement element) const;
  void SetElementVisibility(UIElement element, bool visible) { m_UIElementVisible.set(size_t(element), visible); }
  // True while the letterbox shows: the camera and the buildings ignore touches.
  bool IsNonInteractiveMode() const { return m_IsNonInteractiveMode; }
  void SetNonInteractiveMode(bool nonInteractive) { m_IsNonInteractiveMode = nonInteractive; }

  // ---- story lines that villagers say only once ----
  bool HasMessageBeenSeen(std::string_view tag) const { return m_MessagesSeen.Has(tag); }
  void TagMessageSeen(std::string_view tag) { m_MessagesSeen[tag] = true; }

  // ---- saving, loading and resetting ----
  void Serialize(Json& object) const;
  void DeSerialize(const Json& section);  // after Unload, and after the buildings are loaded
  void Unload();                          // drops all quests and all progress
  void Reset();                           // replaces all camp quests at the next update
  void ResetTutorial();                   // also removes the camp fire, which the lessons build again
  void SkipTutorial();

 private:
  friend Singleton;
  using Rows = std::vector<const QuestData*>;

  QuestManager();
  void AddDebugMenuItems();
  void MarkComplete(std::string_view id);
  // Marks the row complete when its SKIP_IF_COMPLETE id is.
  bool ApplySkipRule(const QuestData& row);
  static bool Contains(const Quests& quests, std::string_view id);

  void UpdateCampQuests();
  void RetireCampQuest(size_t index);
  void RefillCampQuests();
  Rows GetEligableQuestData(int count);
  Rows FindOfferableRows();
  bool CanBeOffered(const QuestData& row, int level);
  void OnLevelUpClosed();

  void UpdateTutorial();
  void RetireTutorialQuest(size_t index);
  bool TopUpTutorialQuests();  // true when it started a step
  void DropTutorialQuests();
  void EndTutorialDisplay();

  void LoadCampQuests(const Json& entries);
  void LoadTutorialQuests(const Json& entries);

  bool m_ShouldShowLoading = false;
  Quests m_ActiveTutorialQuests, m_ActiveQuests;
  OrderedMap<bool> m_CompletedQuests;
  // What discarded quests asked for, oldest first. No quest that asks for the same is offered until all cooldowns are
  // over.
  std::vector<std::string> m_DiscardedItems;
  int m_GameDayLastQuestCompleted = -1;
  bool m_IsUpdateEnabled = false, m_AllowQuestRefresh = true;
  std::bitset<size_t(UIElement::eCount)> m_UIElementVisible;
  bool m_IsNonInteractiveMode = false, m_IsTutorialWeatherEventComplete = false;
  OrderedMap<bool> m_MessagesSeen;
};
