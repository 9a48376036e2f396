#pragma once
#include <vector>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

// Makes a HUD button pulse until the player opens its page, and then explains the page.
class QuestTypeTutorialPageVisit : public QuestTypeTutorial {
 public:
  void Process() override;

 protected:
  QuestTypeTutorialPageVisit(const char* page, Lesson::Switch pulse, std::vector<const char*> phraseTags)
      : m_Page(page), m_Pulse(pulse), m_PhraseTags(std::move(phraseTags)) {}

 private:
  enum Phase { eWaitForMenu, eShowMessage, eDone };

  const char* m_Page;
  Lesson::Switch m_Pulse;
  std::vector<const char*> m_PhraseTags;
  Lesson m_Lesson;
  Phase m_Phase = eWaitForMenu;
};
