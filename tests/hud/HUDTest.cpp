/*
 * The tests use the HUD as a player would, in a village loaded from a saved state, and read the
 * result from the screen by the names of its elements. They change the economy, the alerts or the
 * letterbox directly, let game time pass and then compare texts, positions and opacity. Pages and
 * popups change over several frames, so a test waits for each to arrive before it goes on. The
 * second fixture starts the game later than usual, so that a test can put fake services in place
 * first.
 */
#include <utility>

#include "Kiv/SVG/scene/SVGPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "hud/MenuLayerHUD.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "quests/alerts/GameAlertManager.h"
#include "screens/popups/PopupData.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "world/Building.h"

namespace {

class HUD : public MenuPlayer {
 protected:
  void SetUp() override {
    MenuPlayer::SetUp();
    LoadVillage("LateGame");
  }
  static bool IsBannerOut() { return Screen::PositionOf("HUD_notificationBG").has_value(); }
};

TEST_F(HUD, ShowsTheWalletAndHidesItUnderPopups) {
  Economy& economy = Economy::Instance();
  economy.SetCoins(1234567);
  economy.SetPremium(42);
  Step();
  EXPECT_EQ(Screen::Read("VAR:Coins"), "1,234,567");
  EXPECT_EQ(Screen::Read("VAR:Premium"), "42");
  EXPECT_EQ(Screen::Read("VAR:LevelNumber"), std::to_string(economy.XpLevelTruncated()));

  // The wallet is looked up while it is still visible; the pointer is then asked for its state
  // under the popup.
  SVGEntity* wallet = Screen::Find("Wallet_Null");
  queueNotice("QuitTitle", "QuitMessage");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  EXPECT_FALSE(wallet->IsShown());
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_TRUE(Screen::Shows("Wallet_Null"));
}

TEST_F(HUD, IsOpaqueAgainWhenTheLetterboxEndedOnAnotherPage) {
  SVGEntity* wallet = Screen::Find("Wallet_Null");
  // The letterbox starts over the HUD but ends while another page is in front. The HUD still has
  // to return to full opacity.
  MenuLayer2DSpotlight::GetInstance()->SetLetterBox(true);
  Pass(1);
  startPage(Page::LevelUp);
  Pass(1);
  MenuLayer2DSpotlight::GetInstance()->SetLetterBox(false);
  Pass(1);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(wallet->GetRenderColour().a, 1);
}

TEST_F(HUD, AfterALetterboxTheIslandsLabelsFadeInOnceAndNeverBehindAPopup) {
  SVGEntity* badge = Screen::Find("WishesBadge");
  MenuLayer2DSpotlight& spotlight = *MenuLayer2DSpotlight::GetInstance();
  queueNotice("QuitTitle", "QuitMessage");
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  for (const bool hasLetterbox : {true, false}) {
    spotlight.SetLetterBox(hasLetterbox);
    // The wait is expected to time out: the badge stays fully transparent for its whole length,
    // both when the letterbox starts and when it ends behind the popup.
    EXPECT_FALSE(WaitUntil([&] { return badge->GetRenderColour().a > 0; }, 1)) << hasLetterbox;
  }

  PressBack();
  ASSERT_TRUE(WaitUntil([] { return !isPopupShown(); }));
  spotlight.SetLetterBox(true);
  Pass(1);
  spotlight.SetLetterBox(false);
  // This holds the opacity seen at the previous check. The wait succeeds, and the test fails, as
  // soon as the value drops: 0, .4, 1 is fine, but 1, .2 would be a second fade. Afterwards it
  // holds the last value seen.
  float opacity = 0;
  EXPECT_FALSE(
      WaitUntil([&] { return badge->GetRenderColour().a < std::exchange(opacity, badge->GetRenderColour().a); }, 2));
  EXPECT_EQ(opacity, 1);
}

TEST_F(HUD, ExperienceFliesToTheStar) {
  const int xp = Economy::Instance().Xp();
  const std::string shown = Screen::Read("VAR:XP");
  Economy::Instance().AwardXP(100, World().FindBuildingByID("CampFire")->GetPosition());
  Vector2 lastSeen(0);
  ASSERT_TRUE(WaitUntil([&] {
    // Once the icon is gone its last known place is kept, for the comparison with the star's
    // position.
    lastSeen = Screen::PositionOf("FlyingResourceIcon").value_or(lastSeen);
    // The experience is credited when the icon arrives and not when it is awarded, so the rise
    // marks the end of the flight.
    return Economy::Instance().Xp() > xp;
  }));
  EXPECT_LT(glm::length(lastSeen - Screen::PositionOf("VAR:LevelNumber").value()), 80);
  // The label shows the new amount one step after the credit.
  Step();
  EXPECT_NE(Screen::Read("VAR:XP"), shown);
}

TEST_F(HUD, TheLastLevelCountsAllExperienceBesideAFullBar) {
  const auto getFill = [] { return static_cast<SVGPanel*>(Screen::Find("XPProgress"))->GetHorizontalFillCrop(); };
  EXPECT_LT(getFill(), 1);
  // This is far above the last level's threshold, yet still fits into a 32-bit int, which ends at
  // 2,147,483,647.
  Economy::Instance().SetXp(2'000'000'000);
  Economy::Instance().RefreshXpLevel();
  // Reaching the level opens its page, which has to be left before the HUD can be read.
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(Screen::Read("VAR:XP"), "2,000,000,000 XP");
  EXPECT_EQ(getFill(), 1);
}

TEST_F(HUD, ButtonsStartTheirPagesAndWorkOnNoOther) {
  const std::pair<int, const char*> kButtons[] = {{MenuLayerHUD::eIAP, Page::IAP},
                                                  {MenuLayerHUD::eCoinStore, Page::CoinStore},
                                                  {MenuLayerHUD::eTaskMenu, Page::Tasks},
                                                  {MenuLayerHUD::ePeople, Page::GetPeople}};
  for (const auto& [code, page] : kButtons) {
    Press(code);
    ASSERT_TRUE(WaitForPage(page));
    Screenshot(std::string("hud-on-") + page);
    // The HUD's buttons must not react under another page, so none of the buttons found there may
    // belong to its layer.
    for (const Screen::Button& button : Screen::GetButtons())
      EXPECT_NE(button.layer, findLayer<MenuLayerHUD>()) << button.code << " is a dead button on " << page;
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
  }
}

TEST_F(HUD, TheBellFansOutAndIsClosedOnComingBack) {
  for (const char* page : {Page::Inbox, Page::Achievements, Page::Settings}) {
    OpenFromBell(page);
    PressBack();
    ASSERT_TRUE(WaitForPage(Page::HUD));
    // The settings button is part of the fan, so it serves as the sign that the fan is closed.
    EXPECT_FALSE(Screen::Shows("Settings_Button"));
  }

  Press("Notifications_Button");
  Pass(.5);
  Screenshot("hud-bell");
  Press("Notifications_Button");
  Pass(.5);
  EXPECT_FALSE(Screen::Shows("Settings_Button"));

  // Only lifting the finger opens the page on which it rests.
  Touch(FingerTouch::eBegan, *Screen::PositionOf("Notifications_Button"));
  Pass(.5);
  Slide(*Screen::PositionOf("Achievements_Button"));
  // A cancelled touch is not a lifted finger, so the page must not open. The fan stays out, as the
  // press that follows needs it.
  Input::CancelTouches();
  Pass(1);
  EXPECT_TRUE(isOnPage(Page::HUD));
  Press("Achievements_Button");
  EXPECT_TRUE(WaitForPage(Page::Achievements));
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // Here the finger goes down on the bell and is lifted on the button, all in one gesture.
  DragEntity("Notifications_Button", "Achievements_Button");
  EXPECT_TRUE(WaitForPage(Page::Achievements));
}

TEST_F(HUD, AlertsComeOneAfterTheOtherAndLeadToTheirBuilding) {
  Pass(10);  // the first alerts of a session are dropped
  ASSERT_TRUE(WaitUntil([] { return !IsBannerOut(); }, 30));
  const Ref<Building> fountain = World().FindBuildingByID("Fountain");
  GameAlertManager::Instance().AddPriorityAlert("Plain title", "Alert_BuildComplete");
  // This alert names a building, which becomes its title and the target of a press. The one before
  // has a title that is shown as given.
  GameAlertManager::Instance().AddAlert("Alert_BuildComplete", fountain);
  Pass(1);
  Screenshot("hud-alert");
  EXPECT_EQ(Screen::Read("Alert_Title"), "Plain title");
  EXPECT_EQ(Screen::Read("Alert_Message"), phrase("Alert_BuildComplete"));

  // After 5.5 seconds in all, the first banner has made way for the second.
  Pass(4.5);
  EXPECT_EQ(Screen::Read("Alert_Title"), phrase("Fountain"));
  Press("HUD_notificationBG");
  EXPECT_EQ(World().GetSelectedBuilding(), fountain);
  Pass(.5);
  EXPECT_FALSE(IsBannerOut());
}

TEST_F(HUD, AnAlertFadesInPlaceWhenThePrizeWheelOpens) {
  GameAlertManager::Instance().AddPriorityAlert("Plain title", "Alert_BuildComplete");
  ASSERT_TRUE(WaitUntil(IsBannerOut));
  Pass(1);
  const Vector2 place = *Screen::PositionOf("HUD_notificationBG");
  startPage(Page::Casino);
  int framesOnWheel = 0;
  for (int frame = 0; frame < 20; frame++) {
    Step();
    const auto position = Screen::PositionOf("HUD_notificationBG");
    // Counts the frames in which the banner is still visible on the wheel's page.
    framesOnWheel += position && isOnPage(Page::Casino);
    // A banner that has gone counts as being in place, so this check alone would also pass if it
    // vanished at once. The count after the loop rules that out.
    EXPECT_LT(glm::distance(position.value_or(place), place), 1) << frame;
  }
  EXPECT_GT(framesOnWheel, 2);
}

TEST_F(HUD, AlertsThatWaitDuringAChangeOfLanguageAreShownInTheNewOne) {
  Pass(10);  // the first alerts of a session are dropped
  ASSERT_TRUE(WaitUntil([] { return !IsBannerOut(); }, 30));
  OpenFromBell(Page::Settings);
  GameAlertManager& alerts = GameAlertManager::Instance();
  // Other waiting alerts are removed, so the next banner must come from the two added here.
  alerts.GetHUDAlertQueue().clear();
  // This alert's message is finished text in the old language, with the resource already filled
  // in. The next one holds a key and a building, which can be looked up again after the change.
  alerts.AddAlert("Store", phraseWith("Alert_ResourceReady", {phrase("Wood")}), {});
  alerts.AddAlert("Alert_BuildComplete", World().FindBuildingByID("Fountain"));
  startPage(Page::LanguageSelect);
  ASSERT_TRUE(WaitForPage(Page::LanguageSelect));
  Press("German_Null");
  Press("Confirm_Null");
  Pass(2);
  startPage(Page::HUD);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  ASSERT_TRUE(WaitUntil(IsBannerOut));
  Screenshot("hud-alert-german");
  // The first banner to appear is the building's, in German; the finished text does not come
  // before it.
  EXPECT_EQ(Screen::Read("Alert_Message"), "Ein neues Gebäude steht!");
}

TEST_F(HUD, AWorldLoadsFromAnyPage) {
  OpenFromBell(Page::Settings);
  // The village is loaded while the settings are open, without going back to the HUD first.
  LoadVillage("EarlyGame");
  EXPECT_EQ(Screen::Read("VAR:LevelNumber"), std::to_string(Economy::Instance().XpLevelTruncated()));
}

class HUDAndServices : public MenuPlayer {
 protected:
  // The game is not started here, because services have to be in place before MenuPlayer::SetUp()
  // runs. Each test calls StartWithOffer() itself.
  void SetUp() override {}
  void StartWithOffer() {
    MenuPlayer::SetUp();
    // Days are skipped one at a time, at most seven, until an offer is running. Without one, the
    // test that nothing is advertised would prove nothing.
    for (int day = 0; day < 7 && !Economy::Instance().GetCurrentOffers(); day++) Skip(24 * 3600);
    ASSERT_TRUE(Economy::Instance().GetCurrentOffers());
    Settle();
  }
};

TEST_F(HUDAndServices, NothingIsAdvertisedWithoutThem) {
  StartWithOffer();
  EXPECT_FALSE(Screen::Shows("OfferNull"));
  EXPECT_FALSE(Screen::FindButton(MenuLayerHUD::eOfferWallButton));
}

TEST_F(HUDAndServices, TheSaleAndTheOfferWallAppearWithThem) {
  // The fakes are created before the game starts and live until the end of the test.
  FakeServices services;
  services.adverts.hasOfferWall = true;
  StartWithOffer();
  Screenshot("hud-sale");
  EXPECT_NE(Screen::Read("OfferTimeLimit"), "");
  Press(MenuLayerHUD::eOfferWallButton);
  EXPECT_EQ(services.adverts.offerWallsShown, 1);
}

}  // namespace
