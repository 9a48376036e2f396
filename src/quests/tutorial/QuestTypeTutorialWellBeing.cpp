/*
 * Waits for the camp's wellbeing to fall below a threshold, brings on bad weather and guides the
 * player to the camp status page. Process runs one handler per frame: WaitForLowWellBeing starts
 * the lesson, HighlightInfo brings the player to the page by way of the fire's context menu, and
 * HighlightRating points at the value. All but the final claim needs a camp fire and pauses
 * without one.
 */
#include "quests/tutorial/QuestTypeTutorialWellBeing.h"

#include "core/shell/GameWorld.h"
#include "economy/SettingsDatabase.h"
#include "economy/StatsManager.h"
#include "hud/context/MenuLayerHUDContext.h"
#include "hud/panels/MenuLayerHUDCampStatus.h"
#include "screens/Pages.h"
#include "world/CampFire.h"
#include "world/WeatherManager.h"

void QuestTypeTutorialWellBeing::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  // The setting is a fraction: .5 gives a threshold of 50. A wellbeing of 50 then does not start
  // the lesson, but 49 does.
  m_MinWellbeing = 100 * SettingsDatabase::Instance().GetFloatSetting("WB_REPAIR_PERCENT_BAND_1");
}

void QuestTypeTutorialWellBeing::Process() {
  QuestType::Process();
  // Comes before the check for the fire, so a finished step is claimed even if the fire is gone.
  if (m_Phase == eDone) m_State = Claimed;
  if (m_Phase == eDone || !CampFire::GetInstance()) return;
  if (m_Phase == eWaitForTrigger) return WaitForLowWellBeing();

  Lesson::BlockWorldTouches();
  if (m_Phase == eHighlightInfo)
    HighlightInfo();
  else
    HighlightRating();
}

void QuestTypeTutorialWellBeing::WaitForLowWellBeing() {
  if (StatsManager::Instance().GetWellBeing() >= m_MinWellbeing || !m_Lesson.MayLeadPlayer()) return;
  Lesson::Reveal({UIElement::eContext_CampFireInfo});
  WeatherManager& weather = WeatherManager::Instance();
  weather.SetWeather(weather.GetCurrentSeason() == WeatherManager::eWinter ? "Snow1" : "Storm1");
  Lesson::SpotBehindMessages();
  Lesson::Say("TutorialWellBeing1", MenuLayerMessage::eTutorialRight);
  m_Phase = eHighlightInfo;
}

// Selecting the fire opens the quest board, and only beside that does its context menu offer the camp's status. That
// button gets another position when the fire's repair ends.
void QuestTypeTutorialWellBeing::HighlightInfo() {
  if (!Lesson::IsBannerEmpty() || isChangingPage() || isPopupShown()) return;
  // Arriving on the page ends this phase, whether or not the player used the highlighted button.
  if (isOnPage(Page::CampStatus)) {
    m_Lesson.ShowTapIcon(false);
    Lesson::Say("TutorialWellBeing2", MenuLayerMessage::eTutorialLeft);
    m_Phase = eHighlightRating;
    return;
  }
  const MenuLayerHUDContext& menu = *findLayer<MenuLayerHUDContext>();
  // Null on another page, while the menu is still opening, or when it has no such button; each
  // case hides the spot.
  SVGEntity* button = isOnPage(Page::Quests) && menu.IsFullyOpen() ? menu.FindContextButton("CampStatus") : nullptr;
  if (button) {
    m_Lesson.ShowTapIcon();
    m_Lesson.SpotOn(*button);
  } else {
    m_Lesson.HideSpot();
  }
  // If the player closes the board and is back on the plain HUD, the fire is selected again, so
  // the way to the button reopens.
  if (isOnPage(Page::HUD)) GameWorld::GetInstance()->SelectBuilding(CampFire::GetInstance(), true);
}

void QuestTypeTutorialWellBeing::HighlightRating() {
  // Aimed in every frame, because the panel is still sliding in at first.
  SVGEntity& rating = Lesson::FindEntity(*findLayer<MenuLayerHUDCampStatus>(), "VAR_Wellbeing");
  if (isOnPage(Page::CampStatus) && rating.IsShown())
    m_Lesson.SpotOn(rating, 500);
  else
    m_Lesson.HideSpot();
  // Both must hold in the same frame, so leaving the page early does not by itself end the lesson.
  if (!Lesson::IsSpotInPosition() || !Lesson::IsBannerEmpty()) return;
  m_Lesson.HideSpot();
  m_Phase = eDone;
}
