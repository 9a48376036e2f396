/*
 * Checks what happens to a building between leaving the build menu and standing in the village:
 * paying, waiting on bad ground, cancelling, moving and saving. The tests share a village with a
 * camp fire, a known amount of money and one free spot, and they steer a single finger whose last
 * position is m_at. Taking out a card starts a drag, sliding moves the building, and lifting the
 * finger or losing the touches ends it. The outcome is read from the building reference, the coins
 * and the build state.
 */
#include "economy/Economy.h"
#include "engine/files/Files.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "screens/popups/MenuLayerExchangePopup.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shared/MenuLayerMessage.h"
#include "world/Building.h"

namespace {

class PlacingTest : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    BuildCampFire();
    // These amounts are the baseline for the checks below: a workshop takes 20 coins and 8 wood,
    // which leaves 80 and 42.
    Economy::Instance().SetCoins(100);
    Economy::Instance().SetResourceAmount("Wood", 50);
    m_free = FindFreeGround({6, 6});
  }
  void LetGo() {
    Touch(FingerTouch::eEnded, m_at);
    Pass(.1);
  }
  static int Coins() { return Economy::Instance().Coins(); }

  Vector3 m_free{0};  // a valid position for a workshop
};

TEST_F(PlacingTest, DroppingOnAValidPositionPaysAndStartsTheBuild) {
  const Ref<Building> workshop = TakeOutCard("Workshop");
  SlideTo(m_free);
  EXPECT_TRUE(workshop->IsBeingDragged());
  EXPECT_TRUE(workshop->GetCurrentLocationValid());
  // Nothing is paid while the building is still in the hand.
  EXPECT_EQ(Coins(), 100);
  const float facing = workshop->GetAssetRotation();
  Pass(1.1);
  // Adding 360 before the modulo keeps the result positive when the angle wraps: from 270 to 0
  // gives -270 + 360 = 90.
  EXPECT_EQ(std::fmod(workshop->GetAssetRotation() - facing + 360, 360), 90) << "held still, it turns";
  LetGo();
  ASSERT_TRUE(workshop);
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Building);
  EXPECT_LT(distance(workshop->GetPosition(), m_free), 1);
  EXPECT_EQ(Coins(), 80);
}

TEST_F(PlacingTest, ABuildingPaidInPearlsStartsAsAnyOther) {
  const AnalyticsLog events;
  // Without coins the price of 20 cannot be met, so the drop has to lead to the exchange popup
  // instead of a build.
  Economy::Instance().SetCoins(0);
  Economy::Instance().SetPremium(100);
  const Ref<Building> workshop = TakeOutCard("Workshop");
  SlideTo(m_free);
  LetGo();
  ASSERT_TRUE(WaitForPopup(Popup::Exchange));
  // The event must wait for the payment; counting it here and again after the exchange shows that
  // it is sent once.
  EXPECT_EQ(events.Count("buildStarted"), 0);
  Press(MenuLayerExchangePopup::eExchange);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Building);
  EXPECT_EQ(events.Count("buildStarted"), 1);
  EXPECT_EQ(events.Read("buildStarted", "grindCurrencyCost"), "20");
}

TEST_F(PlacingTest, DroppingOnAnInvalidPositionWaitsAndATouchElsewhereCancels) {
  const Ref<Building> fire = World().FindBuildingByID("CampFire"), workshop = TakeOutCard("Workshop");
  SlideTo(fire->GetPosition());
  EXPECT_FALSE(workshop->GetCurrentLocationValid());
  LetGo();
  // The reference turns false when its building is removed, so testing it tells whether the
  // placement was cancelled.
  ASSERT_TRUE(workshop);
  EXPECT_TRUE(workshop->IsPlacedInInvalidLocation());

  // Touching the waiting building takes it back into the hand, where the invalid mark goes away
  // over free ground.
  Touch(FingerTouch::eBegan, OnScreen(workshop->GetPosition()));
  SlideTo(m_free);
  EXPECT_FALSE(workshop->IsPlacedInInvalidLocation());
  SlideTo(fire->GetPosition());
  LetGo();
  ASSERT_TRUE(workshop);

  MenuLayerMessage::ParseAndQueueMessage("TutorialRotateBuilding:btm");
  Pass(2);
  const auto message = Screen::PositionOf("VAR:MsgBtm");
  ASSERT_TRUE(message);
  for (int taps = 0; taps < 2; taps++) Tap(*message);  // the first one closes it
  EXPECT_TRUE(workshop) << "reading a message is no touch elsewhere";
  MenuLayerMessage::ClearAllMessages();
  Pass(1);
  queueNotice("Crafting", "StoreFull");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne);
  Pass(1);
  EXPECT_TRUE(workshop && !isPopupShown()) << "nor is closing a popup";

  Touch(FingerTouch::eBegan, OnScreen(m_free));
  // Checked before the finger is lifted, because the beginning of the touch is already enough to
  // cancel.
  EXPECT_FALSE(workshop);
  LetGo();
  EXPECT_EQ(Coins(), 100);

  // An existing building returns to its old position.
  const Vector3 home = fire->GetPosition();
  const Building& store = *World().FindBuildingByID("Store");
  Touch(FingerTouch::eBegan, OnScreen(home));
  // A building that already stands must be held for a while before it comes along with the finger.
  Pass(1.2);
  ASSERT_TRUE(fire->IsBeingDragged());
  SlideTo(store.GetPosition());
  // Without proof that the fire really moved, the last check would also pass if the drag had never
  // begun.
  EXPECT_GT(distance(fire->GetPosition(), home), 3);
  LetGo();
  EXPECT_EQ(fire->GetPosition(), home);
}

TEST_F(PlacingTest, OnlyLiftingTheFingerDropsABuilding) {
  const Ref<Building> fire = World().FindBuildingByID("CampFire");
  // Ends the touch without lifting the finger, as when the window loses the focus, and lets the
  // game react.
  const auto loseFocus = [this] {
    Input::CancelTouches();
    Pass(.1);
  };
  Ref<Building> workshop = TakeOutCard("Workshop");
  SlideTo(m_free);
  loseFocus();
  // The ground was valid, so only the missing lift keeps this from becoming a paid build.
  EXPECT_FALSE(workshop);
  EXPECT_EQ(Coins(), 100);

  const Vector3 home = fire->GetPosition();
  Touch(FingerTouch::eBegan, OnScreen(home));
  Pass(1.2);
  SlideTo(m_free);
  EXPECT_GT(distance(fire->GetPosition(), home), 3);
  loseFocus();
  EXPECT_EQ(fire->GetPosition(), home);

  // One that was dropped where it cannot stand goes on waiting, until it is in the hand again.
  workshop = TakeOutCard("Workshop");
  // The camp fire stands at home again, so the workshop cannot be placed there.
  SlideTo(home);
  LetGo();
  loseFocus();
  ASSERT_TRUE(workshop && workshop->IsPlacedInInvalidLocation());
  Touch(FingerTouch::eBegan, OnScreen(workshop->GetPosition()));
  SlideTo(m_free);
  loseFocus();
  EXPECT_FALSE(workshop);
  EXPECT_EQ(Coins(), 100);

  // In the very frame in which it leaves the menu.
  Touch(FingerTouch::eBegan, *Screen::PositionOf(ShowCard("Workshop") + "/ItemImage"));
  while (!World().FindBuildingByID("Workshop") && m_at.x < 1200) Touch(FingerTouch::eMoved, m_at + Vector2(10, 0));
  workshop = World().FindBuildingByID("Workshop");
  ASSERT_TRUE(workshop);
  loseFocus();
  EXPECT_FALSE(workshop);

  // The player may be back, with the next press, before the next frame.
  workshop = TakeOutCard("Workshop");
  SlideTo(m_free);
  // No time passes between these two calls, so the game meets the cancelled touch and the new one
  // together.
  Input::CancelTouches();
  Input::Touch(0, FingerTouch::eBegan, m_at);
  Pass(.1);
  EXPECT_FALSE(workshop);
  LetGo();
  EXPECT_EQ(Coins(), 100);

  // On a slow computer, the window may lose the focus in the same frame.
  workshop = TakeOutCard("Workshop");
  SlideTo(m_free);
  // The lift comes before the loss of focus, so it counts as a drop: the build starts and is paid.
  Input::Touch(0, FingerTouch::eEnded, m_at);
  loseFocus();
  ASSERT_TRUE(workshop);
  EXPECT_EQ(workshop->GetBuildState(), Building::eBuildState_Building);
  EXPECT_EQ(Coins(), 80);
}

TEST_F(PlacingTest, ABuildingThatWaitedForItsGroundCanBeMovedLater) {
  const Ref<Building> store = World().FindBuildingByID("Store");
  const Ref<Building> workshop = TakeOutCard("Workshop");
  SlideTo(store->GetPosition());
  LetGo();
  ASSERT_TRUE(workshop && workshop->IsPlacedInInvalidLocation());
  // Once the ground is free, the waiting workshop must settle by itself, without another touch.
  World().RemoveBuilding(store);
  Pass(1);
  ASSERT_TRUE(workshop && workshop->HasBeenPlaced());

  const Vector3 before = workshop->GetPosition();
  Touch(FingerTouch::eBegan, OnScreen(before));
  Pass(1.2);
  SlideTo(m_free);
  LetGo();
  EXPECT_GT(distance(workshop->GetPosition(), before), 1);
}

// Whenever the program is killed, the save contains either the money or the building, never both and never neither.
TEST_F(PlacingTest, EverySaveHasEitherTheMoneyOrTheBuilding) {
  Pass(11);  // until the autosave has written the current state
  TakeOutCard("Workshop");
  SlideTo(m_free);
  Touch(FingerTouch::eEnded, m_at);
  std::vector<std::string> saves;
  // The pauses add up, so the save is sampled 0, .1, 3.1, 11.1, 12.1 and 22.1 seconds after the
  // drop.
  for (double pause : {0., .1, 3., 8., 1., 10.}) {
    Pass(pause);
    saves.push_back(*files::read(GameWorld::GameDefaultSavePath()));
  }
  for (const std::string& save : saves) {
    // Each sample is loaded from a file of its own, so the game's default save is not the one
    // being read.
    files::replace(m_saves + "/killed.dat", save);
    World().LoadWorld(m_saves + "/killed.dat");
    ASSERT_TRUE(WaitForVillage());
    const bool isBuilt = World().FindBuildingByID("Workshop");
    EXPECT_EQ(Coins(), isBuilt ? 80 : 100);
    EXPECT_EQ(Economy::Instance().GetResourceAmount("Wood"), isBuilt ? 42 : 50);
  }
  // The last sample is the one still loaded, so this looks at the save from 22 seconds after the
  // drop.
  EXPECT_TRUE(World().FindBuildingByID("Workshop")) << "it is not even saved after 22 seconds";
}

}  // namespace
