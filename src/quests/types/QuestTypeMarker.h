#pragma once
#include "quests/types/QuestTypeTutorial.h"

// A step that is over at once. Its id marks a point in the tutorial for other rows and for the code.
class QuestTypeMarker : public QuestTypeTutorial {
 public:
  void Process() override {
    QuestTypeTutorial::Process();
    m_State = Claimed;
  }
};
