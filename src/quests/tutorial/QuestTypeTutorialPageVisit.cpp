/*
 * Pulses a button until its page is open and the page change is over, waits for earlier messages
 * to clear, queues its own together and claims the step once they are gone.
 */
#include "quests/tutorial/QuestTypeTutorialPageVisit.h"

#include "Kiv/Menus/Navigation.h"

void QuestTypeTutorialPageVisit::Process() {
  QuestTypeTutorial::Process();
  m_Lesson.Set(m_Pulse, m_Phase == eWaitForMenu);
  switch (m_Phase) {
    case eWaitForMenu:
      if (!isChangingPage() && isOnPage(m_Page)) m_Phase = eShowMessage;
      break;
    case eShowMessage:
      if (!Lesson::IsBannerEmpty()) break;
      for (const char* tag : m_PhraseTags) Lesson::Say(tag, m_Location);
      m_Phase = eDone;
      break;
    case eDone:
      if (Lesson::IsBannerEmpty()) m_State = Claimed;
      break;
  }
}
