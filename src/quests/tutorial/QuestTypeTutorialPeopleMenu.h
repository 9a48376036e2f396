#pragma once
#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestType.h"

// Shows the player round the list of villagers when it is first opened.
class QuestTypeTutorialPeopleMenu : public QuestType {
 public:
  void Process() override;

 private:
  enum Phase { eWaitForMenu, eHighlightPortrait, eHighlightEditButton, eWaitForMessages, eDone };

  void ShowNextHint();

  Lesson m_Lesson;
  Phase m_Phase = eWaitForMenu;
};
