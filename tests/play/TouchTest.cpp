/*
 * Plays with the store and the jetty through touches alone and checks what the world makes of
 * taps, double clicks, drags and holds. Positions on the screen are computed from world positions
 * when they are needed, because a selection or a drag moves the camera and makes earlier ones
 * stale. Time is advanced explicitly, since the difference between a tap and a hold lies only in
 * how long the finger rests.
 */
#include "TouchFixture.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "villagers/fishing/FishingJetty.h"
#include "world/Building.h"

namespace {

class TouchTest : public TouchFixture {
 protected:
  void SetUp() override {
    TouchFixture::SetUp();
    m_store = World().FindBuildingByID("Store");
    ASSERT_TRUE(m_store);
    LookAt(m_store->GetPosition() + Vector3(-8, 0, 0));  // away from the HUD's buttons
  }
  // Aims half a unit above the ground, at the building's body.
  Vector2 StoreOnScreen() const { return OnScreen(m_store->GetPosition() + Vector3(0, .5f, 0)); }

  Ref<Building> m_store;
};

TEST_F(TouchTest, ATapSelectsTheBuildingItHitsAndADragDoesNot) {
  Tap(StoreOnScreen());
  EXPECT_EQ(World().GetSelectedBuilding(), m_store);
  Pass(3);
  const float x = StoreOnScreen().x;
  EXPECT_TRUE(x > 250 && x < 400) << "the camera shifts it aside for its panel: " << x;

  Tap(OnScreen(m_store->GetPosition() + Vector3(4, 0, -4)));
  EXPECT_FALSE(World().GetSelectedBuilding());

  const Vector2 from = StoreOnScreen();
  Touch(FingerTouch::eBegan, from);
  // Twenty small steps, as a real finger would make, not one jump.
  for (float distance = 10; distance <= 200; distance += 10) Touch(FingerTouch::eMoved, from + Vector2(distance, 0));
  Touch(FingerTouch::eEnded, from + Vector2(200, 0));
  Pass(.1);
  EXPECT_FALSE(World().GetSelectedBuilding()) << "a drag must not select";
  // The island follows the finger: after 200 pixels the store must have moved by more than 100.
  EXPECT_GT(StoreOnScreen().x, from.x + 100);
}

// The camera moves after the first click, so the second one is no longer over the same building.
TEST_F(TouchTest, TheSecondClickOfADoubleClickChangesNothing) {
  LookAt(m_store->GetPosition() + Vector3(4, 0, -6));
  const Vector2 at = StoreOnScreen();
  Tap(at);
  Rest(.25);  // a calm double click
  Tap(at + Vector2(3, -2));
  Pass(1);
  EXPECT_EQ(World().GetSelectedBuilding(), m_store);

  Tap(at);
  EXPECT_FALSE(World().GetSelectedBuilding()) << "a later click counts";

  LookAt(m_store->GetPosition() + Vector3(-8, 0, 0));
  Tap(StoreOnScreen());
  // This follows without a pause, yet 150 pixels lower, so it is not taken for a double click.
  Tap(StoreOnScreen() - Vector2(0, 150));
  EXPECT_FALSE(World().GetSelectedBuilding()) << "a click elsewhere counts at once";

  LookAt(m_store->GetPosition() + Vector3(-8, 0, 0));
  Tap(StoreOnScreen());
  Touch(FingerTouch::eBegan, m_at);
  // A hold takes about one second; HoldingABuildingStartsMovingIt tests both sides of that limit.
  Pass(1.1);
  EXPECT_TRUE(m_store->IsBeingDragged()) << "holding the second click moves the building";
}

TEST_F(TouchTest, TheJettyIgnoresTapsWhileItIsUnderFog) {
  struct Listener : Referable {
    void OnClicked() { taps++; }
    int taps = 0;
  } listener;
  EventManager::Instance().RegisterForEvent({&listener, &Listener::OnClicked}, GameEvents::GAME_EVENT_JETTY_CLICKED);
  const Vector3 jetty = Scenes::FindAll<FishingJetty>().at(0)->GetObject().GetPosition();
  LookAt(jetty + Vector3(-8, 0, 0));
  Tap(OnScreen(jetty));
  EXPECT_EQ(listener.taps, 0);
  // Enough experience for level 5, which lifts the fog.
  Economy::Instance().SetXp(Economy::Instance().GetXpForLevel(5));
  Pass(15);
  Tap(OnScreen(jetty));
  EXPECT_EQ(listener.taps, 1);
}

TEST_F(TouchTest, HoldingABuildingStartsMovingIt) {
  const Vector3 before = m_store->GetPosition();
  const Vector2 from = StoreOnScreen();
  Touch(FingerTouch::eBegan, from);
  Pass(.9);
  // The ratio grows with the time held, to about .9 after .9 seconds.
  EXPECT_NEAR(Eye().GetDragSelectionRatio(), .9f, .05f);
  EXPECT_FALSE(m_store->IsBeingDragged());
  Pass(.2);
  ASSERT_TRUE(m_store->IsBeingDragged());
  EXPECT_LT(distance(m_store->GetPosition(), before), .01f) << "it must not jump when the drag starts";

  Vector3 free = before;
  // Starts 3 units away and walks along x until the store fits.
  for (free.z -= 3; World().CanPlaceBuilding(free, m_store->GetGridSize(), nullptr, false) != GameWorld::eCanPlace;)
    free.x -= 1;
  Touch(FingerTouch::eMoved, from + Vector2(3, -3));
  EXPECT_LT(distance(m_store->GetPosition(), before), .01f) << "small finger movements are ignored";
  // Moves the finger by the distance on the screen between the two places, which keeps the point
  // where the store was gripped.
  const Vector2 to = from + OnScreen(free) - OnScreen(before);
  Slide(to);
  Touch(FingerTouch::eEnded, to);
  Pass(.2);
  EXPECT_FALSE(m_store->IsBeingDragged());
  EXPECT_LT(distance(m_store->GetPosition(), free), .6f);
}

}  // namespace
