/*
 * Guides the player to send as many free villagers as possible, at most five, to one building.
 * Process() first handles what can interrupt the steps: work has begun, nobody is free, or the
 * panel was closed. Otherwise ProcessPhase() takes the next step, except that the event handler
 * makes the move from eWaitForMenu to eHighlightPeople. Phases are compared by their order, so a
 * new one has to be put in the right place.
 */
#include "quests/tutorial/QuestTypeTutorialHarvest.h"

#include <algorithm>

#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDHarvest.h"
#include "hud/panels/MenuLayerHUDQuestBoard.h"
#include "screens/Pages.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "world/Building.h"

namespace {

MenuLayerHUDHarvest& harvestPanel() { return *findLayer<MenuLayerHUDHarvest>(); }
// Seven free villagers give 5, three give 3 and none gives 0, which has to be ruled out before a
// button is chosen.
int largestCrew() { return std::min(Lesson::CountFreeVillagers(), 5); }

}  // namespace

void QuestTypeTutorialHarvest::Init(const QuestData& data, int createdAtLevel) {
  QuestTypeTutorial::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialHarvest::OnHarvestMenuOpened}, GameEvents::GAME_EVENT_OPEN_HARVEST);
  m_BuildingId = Data().m_Data;
  if (m_BuildingId.empty())
    Kiv::Debug::LogError("QuestTypeTutorialHarvest: Data column must be set to the ID of the building");
}

void QuestTypeTutorialHarvest::Process() {
  QuestTypeTutorial::Process();
  // The building may not exist yet, so the search is repeated in each frame until it succeeds, and
  // again if the reference becomes empty.
  if (!m_Building) m_Building = GameWorld::GetInstance()->FindBuildingByID(m_BuildingId);
  if (!m_Building) return;

  const bool isInPanel = m_Phase >= eHighlightPeople && m_Phase < eDone;
  if (isInPanel) Lesson::BlockWorldTouches();
  if (m_Phase == eDone) {
    m_State = Claimed;
  } else if (m_Building->HasInProgressAction()) {
    // Also in an early phase: the game may have been closed right after the villagers were sent.
    if (isOnPage(Page::Harvest)) return;
    Lesson::ClearBanner();
    // Repeated here because a lesson that gets to eDone from an early phase has skipped
    // HighlightBuilding().
    Lesson::Reveal({UIElement::eContext_Harvest});
    StopGuiding(eDone);
  } else if (m_Phase >= eWaitForMenu && largestCrew() == 0) {
    // The player needs the camera back to collect what the villagers are busy with.
    if (isInPanel) startPage(Page::HUD);
    // In eHighlightBuilding the lesson waits until somebody is free again, and then asks for the
    // tap on the building once more.
    StopGuiding(eHighlightBuilding);
  } else if (isInPanel && !isOnPage(Page::Harvest) && !isChangingPage()) {
    // During a page change the harvest page may still be on its way, so only another page that has
    // settled counts as closing the panel.
    Lesson::ClearBanner();
    StopGuiding(eHighlightBuilding);
  } else {
    ProcessPhase();
  }
}

void QuestTypeTutorialHarvest::ProcessPhase() {
  // If the crew was 3 and a fourth villager becomes free in eHighlightSend, the phase falls back
  // to eHighlightPeople and the next line asks for button 4. eWaitForPeople needs no such step
  // back, because the next line renews m_CrewSize there in each frame.
  if (m_Phase > eWaitForPeople && m_CrewSize != largestCrew()) m_Phase = eHighlightPeople;
  if (m_Phase == eHighlightPeople || m_Phase == eWaitForPeople) SpotlightPeople();  // the panel is still sliding in
  switch (m_Phase) {
    case eInit:
      if (findLayer<MenuLayerHUDQuestBoard>()->IsOpen() || !Lesson::IsBannerEmpty()) return;
      ShowMessage();
      m_Phase = eHighlightBuilding;
      return;
    case eHighlightBuilding:
      if (Lesson::IsBannerEmpty() && largestCrew() > 0) HighlightBuilding();
      return;
    case eHighlightPeople:
      if (!Lesson::IsSpotInPosition()) return;
      Lesson::Say("TutorialHarvestWater1", MenuLayerMessage::eObjective);
      m_Phase = eWaitForPeople;
      return;
    case eWaitForPeople:
      if (harvestPanel().GetPeopleSelected() != m_CrewSize) return;
      Lesson::ClearBanner();
      m_Phase = eHighlightSend;
      return;
    case eHighlightSend:
      if (Lesson::IsBannerEmpty()) HighlightSend();
      return;
    case eWaitForMenu:
      m_Lesson.SpotOnWorld(m_Building->GetPosition());
      return;
    case eWaitForSend:
    case eDone:
      return;
  }
}

void QuestTypeTutorialHarvest::HighlightBuilding() {
  GameWorld::GetInstance()->CancelCurrentSelection();  // a tap opens the panel only when it selects the building
  m_Lesson.ShowTapIcon();
  Lesson::Reveal({UIElement::eContext_Harvest});
  SendStepCompleteAnalytic("HighlightBuilding");
  m_Phase = eWaitForMenu;
}

// The event also comes for other buildings, so it counts only for the one from the DATA column and
// only while the lesson waits for it.
void QuestTypeTutorialHarvest::OnHarvestMenuOpened(const EventData& data) {
  if (m_Phase != eWaitForMenu || eventText(data) != m_BuildingId || !GameConfig::TUTORIAL_ENABLED || largestCrew() == 0)
    return;
  // A harvest that uses something up must not fail for lack of it, so the player gets the amount
  // first.
  if (const HarvestAction* action = harvestPanel().GetHarvestAction(); action && action->ConsumableAmount() > 0)
    Economy::Instance().TopUpResource(action->ConsumableId(), action->ConsumableAmount());
  SendStepCompleteAnalytic("HarvestMenuOpened");
  SpotlightPeople();
  m_Phase = eHighlightPeople;
}

// Asks for the button of the largest crew, which changes when the tool shed claims or releases builders.
void QuestTypeTutorialHarvest::SpotlightPeople() {
  m_CrewSize = largestCrew();
  // The button values follow eOne in order: a crew of 3 gives eOne + 2 and the entity with number
  // 3. A crew of 0 would give the value before eOne, so both callers check for it beforehand.
  m_Lesson.AllowOnly(harvestPanel(), MenuLayerHUDHarvest::eOne + m_CrewSize - 1);
  m_Lesson.ShowTapIcon();
  m_Lesson.SpotOn(Lesson::FindEntity(harvestPanel(), numbered("People#", m_CrewSize)), 300, 475);
}

void QuestTypeTutorialHarvest::HighlightSend() {
  m_Lesson.AllowOnly(harvestPanel(), MenuLayerHUDHarvest::eHarvest);
  m_Lesson.HideSpot();
  Lesson::Say("TutorialHarvestWater3", MenuLayerMessage::eObjective, 3);
  m_Phase = eWaitForSend;
}

// Undoes AllowOnly() as well as the spot, so that the panel works normally for harvests outside
// the lesson.
void QuestTypeTutorialHarvest::StopGuiding(Phase next) {
  m_Lesson.AllowAll(harvestPanel());
  m_Lesson.HideSpot();
  m_Phase = next;
}
