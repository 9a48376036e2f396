/*
 * Waits for the popup's open event, moves a spot onto the popup, says the message once the spot
 * has arrived, and claims the step when the banner is empty.
 */
#include "quests/tutorial/QuestTypeTutorialPremiumOffer.h"

#include "Kiv/Menus/MenuRoot.h"

void QuestTypeTutorialPremiumOffer::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialPremiumOffer::OnMenu}, m_OpenEvent);
}

void QuestTypeTutorialPremiumOffer::OnMenu() {
  // Once the explanation has begun, further openings must not restart it.
  if (m_Phase <= eWaitForMenu) m_Phase = eHighlightTime;
}

void QuestTypeTutorialPremiumOffer::Process() {
  QuestType::Process();
  switch (m_Phase) {
    case eStartup:
      RevealElements();
      m_Phase = eWaitForMenu;
      break;
    case eWaitForMenu:
      break;
    case eHighlightTime:
      // Repeated each frame until the spot is in position; only then does the message appear.
      m_Lesson.SpotOn(Lesson::FindEntity(*MenuRoot::Instance()->GetMenuLayer(m_Popup), "Popup_Null"), m_SpotDiameter);
      if (!Lesson::IsSpotInPosition()) break;
      Lesson::Say(m_PhraseTag, MenuLayerMessage::eObjective, MenuLayerMessage::kUntilTapped, m_Popup);
      m_Phase = eShowMessage;
      break;
    case eShowMessage:
      if (Lesson::IsBannerEmpty()) m_State = Claimed;
      break;
  }
}
