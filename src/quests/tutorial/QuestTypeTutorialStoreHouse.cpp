/*
 * Waits for the event that the store is full, then selects the store and gives two hints about its
 * panel. OnStoreFull only moves the phase from eWaitForTrigger to eStart; Process polls from there
 * and calls ShowNextHint, which shows one hint per call and advances the phase. Once eDone is
 * reached, the next Process claims the step.
 */
#include "quests/tutorial/QuestTypeTutorialStoreHouse.h"

#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "screens/Pages.h"
#include "world/Building.h"

namespace {

MenuLayerHUDStoreHouse& storeHousePanel() { return *findLayer<MenuLayerHUDStoreHouse>(); }

}  // namespace

void QuestTypeTutorialStoreHouse::Init(const QuestData& data, int createdAtLevel) {
  QuestType::Init(data, createdAtLevel);
  Lesson::Reveal({UIElement::eMenu_StoreHouse});
  Lesson::Listen({this, &QuestTypeTutorialStoreHouse::OnStoreFull}, GameEvents::GAME_EVENT_STORE_FULL);
}

void QuestTypeTutorialStoreHouse::OnStoreFull() {
  GameWorld& world = *GameWorld::GetInstance();
  Building* store = world.FindBuildingByID("Store");
  // Later events find another phase and do nothing. If no store is found, the phase stays, so the
  // next event tries again.
  if (m_Phase != eWaitForTrigger || !store) return;
  world.SelectBuilding(store, true);
  Economy::Instance().TopUpResource(RESOURCE_ID, RESOURCE_AMOUNT);
  MenuLayerHUDStoreHouse::SetSortToTop(RESOURCE_ID);
  m_Phase = eStart;
}

void QuestTypeTutorialStoreHouse::Process() {
  QuestType::Process();
  if (m_Phase == eDone) {
    m_State = Claimed;
  } else if (m_Phase == eStart) {
    // The first hint aims at an entity inside the panel, so it waits until the panel has finished
    // opening.
    if (isOnPage(Page::StoreHouse) && storeHousePanel().IsFullyOpen()) ShowNextHint();
  } else if (m_Phase > eStart) {
    Lesson::BlockWorldTouches();
    if (!isOnPage(Page::StoreHouse)) m_Lesson.HideSpot();
    if (Lesson::IsSpotInPosition() && Lesson::IsBannerEmpty()) ShowNextHint();
  }
}

void QuestTypeTutorialStoreHouse::ShowNextHint() {
  if (m_Phase == eStart) {
    Lesson::Say("TutorialStoreHouse1", MenuLayerMessage::eTutorialLeft);
    m_Lesson.SpotOn(Lesson::FindEntity(storeHousePanel(), "InventorySpace"), 600, 250);
    m_Phase = eHighlightCapacity;
  } else if (m_Phase == eHighlightCapacity) {
    Lesson::Say("TutorialStoreHouse2", MenuLayerMessage::eTutorialLeft);
    if (SVGEntity* card = storeHousePanel().GetResourceCard(RESOURCE_ID); card && isOnPage(Page::StoreHouse))
      m_Lesson.SpotOn(*card);
    // The phase advances even if the card is missing or the page was left; the hint then has its
    // text but no new spot.
    m_Phase = eHighlightItem;
  } else {
    m_Lesson.HideSpot();
    m_Phase = eDone;
  }
}
