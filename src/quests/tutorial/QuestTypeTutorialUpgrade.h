#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

class Building;

// Pulses the build button until the player opens the upgrade panel of the building that the row's DATA names, and
// explains that panel. It ends when the upgrade has begun.
class QuestTypeTutorialUpgrade : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForUpgradeMenu, eHighlightBenifit, eHighlightItems, eHighlightCost, eWaitForConfirm, eDone };

  bool IsBuildingDone() const;
  bool IsItsPanelShown() const;
  void WaitForUpgradeMenu();
  void ShowNextHint();
  void LeavePanel();
  void Finish();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForUpgradeMenu;
  Ref<Building> m_Building;
};
