#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Waits until the player has read every queued banner message.
class QuestTypeTutorialMessageCleared : public QuestType {
 public:
  void Process() override {
    QuestType::Process();
    if (Lesson::IsBannerEmpty()) m_State = Claimed;
  }
};
