#pragma once
#include <vector>

#include "quests/tutorial/Lesson.h"
#include "quests/types/QuestTypeTutorial.h"

// Makes a HUD button pulse until the player opens its page, and then explains the page.
class QuestTypeTutorialPageVisit : public QuestTypeTutorial {
 public:
  void Process() override;

 protected:
  // `location` is where the messages do not cover the page's buttons.
  QuestTypeTutorialPageVisit(const char* page, Lesson::Switch pulse, std::vector<const char*> phraseTags,
                             MenuLayerMessage::Location location)
      : m_Page(page), m_Pulse(pulse), m_PhraseTags(std::move(phraseTags)), m_Location(location) {}

 private:
  enum Phase { eWaitForMenu, eShowMessage, eDone };

  const char* m_Page;
  Lesson::Switch m_Pulse;
  std::vector<const char*> m_PhraseTags;
  MenuLayerMessage::Location m_Location;
  Lesson m_Lesson;
  Phase m_Phase = eWaitForMenu;
};
