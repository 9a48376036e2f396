/*
 * Gives three messages about the list of villagers one after another, the later two with a spot on
 * the part of the panel they explain. Each hint waits for an empty banner, so the spot stays put
 * while its message is read. Closing the panel midway ends the step instead of pausing it.
 */
#include "quests/tutorial/QuestTypeTutorialPeopleMenu.h"

#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "screens/Pages.h"

void QuestTypeTutorialPeopleMenu::Process() {
  QuestType::Process();
  if (m_Phase == eDone) {
    m_State = Claimed;
  } else if (m_Phase == eWaitForMenu) {
    if (!isOnPage(Page::CampStatus) || MenuLayerHUDCampStatus::GetOpenedTab() != MenuLayerHUDCampStatus::ePeople)
      return;
    Lesson::Say("TutorialPeopleMenu1", MenuLayerMessage::eTutorialLeft);
    m_Phase = eHighlightPortrait;
  } else if (!isOnPage(Page::CampStatus)) {
    // The player has closed the panel, so there is nothing left to point at.
    Lesson::ClearBanner();
    m_Lesson.HideSpot();
    m_Phase = eDone;
  } else {
    Lesson::BlockWorldTouches();
    if (Lesson::IsBannerEmpty()) ShowNextHint();
  }
}

void QuestTypeTutorialPeopleMenu::ShowNextHint() {
  // Call this only while the CampStatus page is open, as Process does, because the layer is
  // dereferenced at once.
  MenuLayer& panel = *findLayer<MenuLayerHUDCampStatus>();
  if (m_Phase == eHighlightPortrait) {
    Lesson::Say("TutorialPeopleMenu2", MenuLayerMessage::eTutorialLeft);
    m_Lesson.SpotOn(Lesson::FindEntity(panel, "HUD_BuildItem_ThumbFrame"));
    m_Phase = eHighlightEditButton;
  } else if (m_Phase == eHighlightEditButton) {
    Lesson::Say("TutorialPeopleMenu3", MenuLayerMessage::eTutorialLeft);
    m_Lesson.SpotOn(Lesson::FindEntity(panel, "EditName"), 150);
    m_Phase = eWaitForMessages;
  } else {
    m_Lesson.HideSpot();
    m_Phase = eDone;
  }
}
