/*
 * Runs the camp fire step as two nested state machines. Process handles one m_Phase in each call,
 * and during eBuildFire the inner m_BuildPhase follows the player through menu, card and
 * placement. Both can go back: a closed menu restarts the inner one, and a fire that is gone
 * restarts the outer one. Switches set through m_Lesson stay on across phases, until they are set
 * to off or the lesson is destroyed.
 */
#include "quests/tutorial/QuestTypeTutorialBuildMenu.h"

#include <algorithm>

#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "engine/base/Clock.h"
#include "hud/MenuLayerHUD.h"
#include "hud/MenuLayerTutorial.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "presentation/camera/CameraController.h"
#include "quests/StoryDatabase.h"
#include "screens/Pages.h"
#include "villagers/characters/AICharacter.h"
#include "world/CampFire.h"

namespace {

constexpr const char* kCampFire = "CampFire";

MenuLayerHUDBuildMenu& buildMenuPanel() { return *MenuLayerHUDBuildMenu::GetInstance(); }

void offerOnlyCampFire(bool only) {
  // The lesson may switch this off from its destructor, when the build menu can be gone already,
  // and buildMenuPanel does not check the pointer.
  if (!MenuLayerHUDBuildMenu::GetInstance()) return;
  if (only)
    buildMenuPanel().SetItemWhitelist({kCampFire});
  else
    buildMenuPanel().ClearItemWhitelist();
}

void gatherAtFire(bool gather) {
  if (CampFire* fire = CampFire::GetInstance()) fire->SetGatherAtFire(gather);
}

}  // namespace

void QuestTypeTutorialBuildMenu::Process() {
  QuestTypeTutorial::Process();
  switch (m_Phase) {
    case eFollowPeople:
      return FormRing();
    case eTrackPerson:
      return TrackPerson();
    case eBuildFire:
      return BuildFire();
    case eConfirmPlacement:
      return WaitForFire();
    case eGatherAtFire:
      m_Lesson.Set(AICharacter::SetGlobalCelebration, true);
      m_Phase = eDone;
      return;
    case eDone:
      m_StateTimer -= Clock::GetDelta();
      // The timer runs only in this phase, from 3 seconds down. A story that lasts longer holds
      // the step back.
      if (m_StateTimer <= 0 && !StoryDatabase::Instance().HasStory()) m_State = Claimed;
      return;
  }
}

void QuestTypeTutorialBuildMenu::FormRing() {
  const std::vector<Ref<AICharacter>> villagers = Lesson::GetVillagers();
  if (villagers.empty()) return;
  m_Lesson.Set(offerOnlyCampFire, true);
  // Stands for the whole group: TrackPerson waits for this one alone to arrive.
  m_CharacterToFollow = villagers.front();
  for (size_t i = 0; i < villagers.size(); i++) villagers[i]->MoveToLocation(GetWaitingPosition(i, villagers.size()));
  SendStepCompleteAnalytic("FollowPeople");
  m_Phase = eTrackPerson;
}

void QuestTypeTutorialBuildMenu::TrackPerson() {
  if (m_CharacterToFollow && m_CharacterToFollow->IsTravelling()) return;
  m_Phase = eBuildFire;
  SendStepCompleteAnalytic("TrackPerson");
  // The tray is limited to the camp fire, so the player must be able to pay for its first level.
  // Without a database entry nothing is added.
  if (const EconomyLevelData* row = EconomyDatabase::Instance().GetEntry(kCampFire, 1))
    for (const auto& [resource, amount] : row->m_ResourceCosts) Economy::Instance().TopUpResource(resource, amount);
  GameWorld::GetInstance()->RequestAutoSave();
}

void QuestTypeTutorialBuildMenu::BuildFire() {
  const bool isMenuOpen = MenuLayerHUDBuildMenu::IsOpen();
  m_Lesson.FocusCamera(m_FocalPoint + Vector3(isMenuOpen ? -7 : 0, 0, 0));  // the meadow lies beside the tray
  CameraController::GetInstance()->RotateTowardsNorth(Clock::GetDelta(), 2);
  CameraController::GetInstance()->ZoomToDefaultRatio(Clock::GetDelta(), 5);

  // The fire may stand in any phase, if the game was closed just as it was placed.
  CampFire* fire = CampFire::GetInstance();
  // The first build phase is left out so that PointAtBuildButton runs and reveals the interface
  // elements even if the fire already stands. In that case one call goes there and the next one
  // comes here.
  if (fire && !fire->IsBeingDragged() && m_BuildPhase != eStartPhase) return OnFirePlaced();

  switch (m_BuildPhase) {
    case eStartPhase:
      return PointAtBuildButton();
    case eOpenMenu:
      if (isMenuOpen) return PointAtMeadow();
      if (!isOnPage(Page::HUD)) return m_Lesson.EndGesture();  // other pages do not show the build button
      m_Lesson.PulseBuildButton(-1);
      m_Lesson.ShowGesture("OpenBuildMenu");
      return;
    case eSelectBuilding:
      if (buildMenuPanel().IsItemSelected()) {
        m_Lesson.EndGesture();
        SendStepCompleteAnalytic("SelectBuilding");
        m_BuildPhase = ePlaceBuilding;
      } else if (!isMenuOpen) {
        m_BuildPhase = eStartPhase;
      }
      return;
    case ePlaceBuilding:
      // Reached only while the fire still counts as being dragged, because the check above has
      // returned for one that does not.
      if (fire && fire->IsPlacedInInvalidLocation()) return TakeFireBack(*fire);
      if (fire || buildMenuPanel().IsItemSelected()) return;
      if (isMenuOpen) m_Lesson.ShowGesture("PlaceBuilding");  // the card was only tapped
      // If the menu is closed as well, eSelectBuilding goes on to eStartPhase in the next call.
      m_BuildPhase = eSelectBuilding;
      return;
  }
}

void QuestTypeTutorialBuildMenu::PointAtBuildButton() {
  m_Lesson.AllowOnly(buildMenuPanel(), MenuLayerHUDBuildMenu::eOpen);
  // This also releases the camera that BuildFire has just focused; the next call takes it again.
  m_Lesson.HideSpot();
  Lesson::Reveal({UIElement::eBuild_OpenClose, UIElement::eHUD_Alert, UIElement::eHUD_Settings,
                  UIElement::eHUD_Notifications, UIElement::eHUD_Inbox, UIElement::eHUD_Achievements});
  findLayer<MenuLayerHUD>()->UpdateNotificationCounters();
  m_BuildPhase = eOpenMenu;
}

void QuestTypeTutorialBuildMenu::PointAtMeadow() {
  m_Lesson.SpotOnWorld(m_FocalPoint);
  buildMenuPanel().SelectTab(MenuLayerHUDBuildMenu::eBuildings,
                             true);  // from here on, the player cannot change the tab
  m_Lesson.AllowOnly(buildMenuPanel(), MenuLayerHUDBuildMenu::eUpdateItem0);
  m_Lesson.StopPulsingBuildButton();
  findLayer<MenuLayerTutorial>()->SetPlacedBuilding(kCampFire, m_FocalPoint);
  m_Lesson.ShowGesture("PlaceBuilding");
  SendStepCompleteAnalytic("OpenMenu");
  m_BuildPhase = eSelectBuilding;
}

// A building that was dropped on bad ground waits there for another drag, which the player has not been told yet. The
// camp fire returns to the tray instead, where the hand shows the way to the meadow again.
void QuestTypeTutorialBuildMenu::TakeFireBack(CampFire& fire) {
  fire.CancelPlacement();
  buildMenuPanel().Show();
}

void QuestTypeTutorialBuildMenu::OnFirePlaced() {
  m_Lesson.EndGesture();
  m_Lesson.StopPulsingBuildButton();
  m_Lesson.AllowAll(buildMenuPanel());
  m_Phase = eConfirmPlacement;
  SendStepCompleteAnalytic("PlaceBuilding");
  Lesson::Say("TutorialMoveBuildings", MenuLayerMessage::eTutorialLeft);
  GameWorld::GetInstance()->RequestAutoSave();
}

// The finished fire has to be tapped, which the player has not been told yet.
void QuestTypeTutorialBuildMenu::WaitForFire() {
  const CampFire* fire = CampFire::GetInstance();
  if (!fire) {
    m_Lesson.HideSpot();
    // Starting over also forms the ring and tops up the resources again.
    m_Phase = eFollowPeople;
    m_BuildPhase = eStartPhase;
  } else if (fire->IsInBuildOrUpgradeState()) {
    // The spot is aimed at a position, not at an entity, so it is sent again in each call in case
    // the fire has moved.
    if (!fire->IsBeingDragged()) m_Lesson.SpotOnWorld(fire->GetPosition());
    m_Lesson.ShowTapIcon(fire->GetBuildState() == Building::eBuildState_BuildCompleteWaitingForHarvest);
  } else {
    m_Lesson.Set(offerOnlyCampFire, false);
    m_Lesson.HideSpot();
    SendStepCompleteAnalytic("ConfirmPlacement");
    m_Lesson.Set(gatherAtFire, true);
    m_Phase = eGatherAtFire;
  }
}

void QuestTypeTutorialBuildMenu::Serialize(Json& object) const {
  QuestTypeTutorial::Serialize(object);
  object.Set("Phase", int(m_Phase));
}

void QuestTypeTutorialBuildMenu::DeSerialize(const Json& token) {
  QuestTypeTutorial::DeSerialize(token);
  const int phase = token["Phase"].AsInt();
  // The phases before eConfirmPlacement depend on members that are not saved, such as m_BuildPhase
  // and m_CharacterToFollow, so they start over: 1 and 2 become 0. From 3 to 5 the phase stays,
  // and a 9 would be capped at 5.
  m_Phase = phase < eConfirmPlacement ? eFollowPeople : Phase(std::min(phase, int(eDone)));
}
