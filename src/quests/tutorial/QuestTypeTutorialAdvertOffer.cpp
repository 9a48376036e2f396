/*
 * Waits for the required level, then for the popup's opening event, and then lights up the advert
 * button until no popup is shown. Process ends the first and the last phase, while OnMenu, called
 * by the event, ends the middle one.
 */
#include "quests/tutorial/QuestTypeTutorialAdvertOffer.h"

#include "Kiv/Menus/MenuRoot.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "screens/shared/MenuLayer2DSpotlight.h"

void QuestTypeTutorialAdvertOffer::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialAdvertOffer::OnMenu}, m_OpenEvent);
}

void QuestTypeTutorialAdvertOffer::OnMenu() {
  // An opening without an offer leaves the phase as it is, so a later one can still count.
  if (m_Phase != eWaitForMenu || !IsAdvertOffered()) return;
  Lesson::Say(m_Message, MenuLayerMessage::eObjective, MenuLayerMessage::kUntilTapped, m_Popup);
  m_Phase = eWaitForLaunch;
}

void QuestTypeTutorialAdvertOffer::Process() {
  QuestType::Process();
  if (m_Phase == eSetup) {
    const int firstLevel = SettingsDatabase::Instance().GetIntSetting("INCENTIVISED_ADVERT_MIN_XP_LEVEL");
    if (Economy::Instance().XpLevelTruncated() >= firstLevel) m_Phase = eWaitForMenu;
  } else if (m_Phase == eWaitForLaunch) {
    if (!isPopupShown()) m_State = Claimed;
    m_Lesson.SpotOn(Lesson::FindEntity(*MenuRoot::Instance()->GetMenuLayer(m_Popup), "AdvertButton"));
    MenuLayer2DSpotlight::SetLayerInfrontOfMenus();  // otherwise the popup would cover it
  }
}
