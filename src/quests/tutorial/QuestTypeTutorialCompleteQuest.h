#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

// The player taps the camp fire and claims the camp quest that the row's DATA names.
class QuestTypeTutorialCompleteQuest : public QuestTypeTutorial {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eCheckQuest, eHighlightCamp, eClaimQuest, eShowMessage, eWaitForMessage, eDone };
  enum ClaimPhase { eWaitForMenu, eShowXp, eWaitForClaim };

  void CheckQuest();
  void HighlightCamp();
  void ClaimQuest();
  void PointAtFire();
  void OnClaimed();

  Lesson m_Lesson;
  Phase m_Phase = eCheckQuest;
  ClaimPhase m_ClaimPhase = eWaitForMenu;
  int m_QuestsCompleted = 0;  // when the step began
  std::string m_QuestID;
};
