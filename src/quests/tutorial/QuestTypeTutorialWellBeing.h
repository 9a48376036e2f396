#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Leads the player from the camp fire to the camp's wellbeing when that first drops low.
class QuestTypeTutorialWellBeing : public QuestType {
 public:
  void Init(const QuestData& data, int createdAtLevel) override;
  void Process() override;

 private:
  enum Phase { eWaitForTrigger, eHighlightInfo, eHighlightRating, eDone };

  void WaitForLowWellBeing();
  void HighlightInfo();
  void HighlightRating();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForTrigger;
  float m_MinWellbeing = 50;
};
