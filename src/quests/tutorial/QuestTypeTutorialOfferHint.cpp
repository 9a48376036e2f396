/*
 * Waits for a popup's open event, then explains the popup as soon as the banner is free and the
 * popup is still showing. OnMenu only moves the phase; Process does the talking. The full message
 * leads to eDone, while the basic one leads back to waiting for another opening.
 */
#include "quests/tutorial/QuestTypeTutorialOfferHint.h"

#include <utility>

#include "economy/Economy.h"
#include "engine/files/Json.h"
#include "quests/tutorial/Lesson.h"
#include "services/adverts/AdvertisingManager.h"

// Seconds. The message goes by itself, because it may cover some of the prices.
static constexpr float kReadingTime = 7;

void QuestTypeTutorialOfferHint::Init(const QuestData& data, int createdAtLevel) {
  QuestTypeTutorial::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialOfferHint::OnMenu}, m_OpenEvent);
}

void QuestTypeTutorialOfferHint::OnMenu() {
  if (m_Phase <= eWaitForMenu) m_Phase = eShowMessage;
}

void QuestTypeTutorialOfferHint::Process() {
  QuestTypeTutorial::Process();
  switch (m_Phase) {
    case eStartup:
      Lesson::Reveal({UIElement::eContext_SpeedUp});
      m_Phase = eWaitForMenu;
      break;
    case eWaitForMenu:
      break;
    case eShowMessage:
      Lesson::Reveal({UIElement::eHUD_Premium});
      if (!isPopupShown(m_Popup))
        m_Phase = eWaitForMenu;  // closed while another message was waiting; explained the next time
      else if (Lesson::IsBannerEmpty())
        ShowMessage();
      break;
    case eDone:
      if (Lesson::IsBannerEmpty()) m_State = Claimed;
      break;
  }
}

void QuestTypeTutorialOfferHint::ShowMessage() {
  // Both conditions are needed: at level 2 the basic message is chosen even when an advert is
  // ready.
  if (Economy::Instance().XpLevelTruncated() > 2 && AdvertisingManager::Instance().AreRewardedAdvertsAvailable()) {
    Lesson::Say(m_PhraseTag, m_Location, kReadingTime, m_Popup);
    m_Phase = eDone;
    return;
  }
  // The flag is read and set in one go, so later openings without adverts pass silently. It is
  // saved, which keeps the message from returning after a reload.
  if (!std::exchange(m_HasSeenBasicMessage, true))
    Lesson::Say(m_PhraseTagWithoutAdverts, m_Location, kReadingTime, m_Popup);
  m_Phase = eWaitForMenu;
}

void QuestTypeTutorialOfferHint::Serialize(Json& object) const {
  QuestTypeTutorial::Serialize(object);
  object.Set("seen", m_HasSeenBasicMessage);
}

void QuestTypeTutorialOfferHint::DeSerialize(const Json& token) {
  QuestTypeTutorial::DeSerialize(token);
  m_HasSeenBasicMessage = token["seen"].AsBool();
}
