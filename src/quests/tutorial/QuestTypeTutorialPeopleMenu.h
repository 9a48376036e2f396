#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Explains the list of villagers when the player first opens it.
class QuestTypeTutorialPeopleMenu : public QuestType {
 public:
  void Process() override;

 private:
  enum Phase { eWaitForMenu, eHighlightPortrait, eHighlightEditButton, eWaitForMessages, eDone };

  void ShowNextHint();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForMenu;
};
