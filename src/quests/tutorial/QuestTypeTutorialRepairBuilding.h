#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// Leads the player to the repair button when a damaged building is first selected.
class QuestTypeTutorialRepairBuilding : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForMenu, eFocusOnBuilding, eHighlightRepair, eWaitForReapir, eDone };

  void OnSelectedBuilding();
  void HighlightRepair();
  bool HasReachedRepair() const;
  bool CanReachRepair() const;
  void ExplainDamage();
  void ResetQuest();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForMenu;
  Ref<Building> m_SelectedBuilding;
};
