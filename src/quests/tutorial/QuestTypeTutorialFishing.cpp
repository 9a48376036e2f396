/*
 * Waits for a tap on the jetty or a fishing spot, shows the jetty, moves the camera to the nearest
 * usable spot and points at it until its panel opens. The event handlers only choose the target
 * and leave eWaitForTrigger; Process() does the showing. In eDone the lesson still runs, as the
 * player has yet to tap the spot. The quest is claimed when the panel opens, or earlier if the
 * spot can no longer be selected.
 */
#include "quests/tutorial/QuestTypeTutorialFishing.h"

#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "engine/objects/Scenes.h"
#include "screens/Pages.h"
#include "villagers/fishing/FishingJetty.h"
#include "villagers/fishing/FishingSpot.h"

// Null means that no spot can be selected just now. Of two spots at the same distance, the one
// that comes first in the list wins.
static FishingSpot* findNearestSpot(Vector3 position) {
  const auto distanceTo = [&](const FishingSpot& spot) { return glm::distance(spot.GetPosition(), position); };
  FishingSpot* nearest = nullptr;
  for (const Ref<FishingSpot>& spot : FishingSpot::GetAllFishingSpots())
    if (spot && spot->CanBeSelected() && (!nearest || distanceTo(*spot) < distanceTo(*nearest))) nearest = spot.Get();
  return nearest;
}

// Other places of work share the page.
static bool isFishingPanelOpen() {
  return isOnPage(Page::Harvest) && dynamic_cast<FishingSpot*>(GameWorld::GetInstance()->GetSelectedBuilding().Get());
}

void QuestTypeTutorialFishing::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Listen({this, &QuestTypeTutorialFishing::OnSelectedBuilding}, GameEvents::GAME_EVENT_BUILDING_SELECTED);
  Lesson::Listen({this, &QuestTypeTutorialFishing::OnSelectedSpot}, GameEvents::GAME_EVENT_JETTY_CLICKED);
}

void QuestTypeTutorialFishing::OnSelectedBuilding(const EventData& data) {
  if (eventText(data).find("FishingSpot") != std::string::npos) OnSelectedSpot();
}

// The lesson holds the camera until the fishing panel opens, so it begins only when a spot has fish and the boat lies
// at the shore.
void QuestTypeTutorialFishing::OnSelectedSpot() {
  // Both events can arrive again while the lesson runs, and the jetty and spot chosen first must
  // stay.
  if (m_Phase != eWaitForTrigger) return;
  const std::vector<FishingJetty*> jetties = Scenes::FindAll<FishingJetty>();
  if (jetties.empty()) return;
  m_PierPosition = jetties.front()->GetObject().GetPosition();
  m_FishingSpot = findNearestSpot(m_PierPosition);
  if (m_FishingSpot && m_FishingSpot->IsHarvestingAllowed()) m_Phase = eHighlightJetty;
}

void QuestTypeTutorialFishing::Process() {
  QuestType::Process();
  if (m_Phase == eWaitForTrigger) return;
  // In eDone the touches have to reach the world again, because the player is asked to tap the
  // spot.
  if (m_Phase != eDone) Lesson::BlockWorldTouches();
  // A spot can run out of fish, and the camera must not stay locked on it.
  if (!m_FishingSpot || !m_FishingSpot->CanBeSelected() || (m_Phase == eDone && isFishingPanelOpen())) {
    m_State = Claimed;
  } else if (m_Phase == eHighlightJetty) {
    GameWorld::GetInstance()->CancelCurrentSelection();
    m_Lesson.SetLetterBox(true);
    m_Lesson.FocusCamera(m_PierPosition);
    Lesson::Say("TutorialFishing", MenuLayerMessage::eTutorialBottom);
    m_Phase = eHighlightSpot;
  } else if (m_Phase == eHighlightSpot && Lesson::IsBannerEmpty()) {
    m_Lesson.FocusCamera(m_FishingSpot->GetPosition());
    // A false result keeps the phase, so the camera and the bars are asked again in the next
    // frame.
    if (m_Lesson.SetLetterBox(false)) m_Phase = eDone;
  } else if (m_Phase == eDone && m_Lesson.MayLeadPlayer(m_FishingSpot.Get())) {
    m_Lesson.SpotOnWorld(m_FishingSpot->GetPosition(), 12);
    m_Lesson.ShowTapIcon();
  } else if (m_Phase == eDone) {
    // The player may not be led at the moment. The branch above brings the spot back as soon as
    // that changes.
    m_Lesson.HideSpot();
  }
}
