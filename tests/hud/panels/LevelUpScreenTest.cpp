/*
 * Earns levels by changing the experience in the wallet and follows the level-up page from its
 * appearance to the payout. The tests set it against whatever may compete with it or interrupt it:
 * a building's panel, the load screen, popups, a restart and an advert. Expected amounts come from
 * the reward table and from balances read before the level is earned, so those reads must stay
 * ahead of the award.
 */
#include "Kiv/Menus/MenuLayerLoadScreen.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/ProgressionTables.h"
#include "economy/StatsManager.h"
#include "hud/panels/MenuLayerHUDLevelUp.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "screens/popups/MenuLayerGenericPopup.h"
#include "screens/shared/MenuLayer2DSpotlight.h"
#include "screens/shared/MenuLayerMessage.h"
#include "villagers/characters/AICharacter.h"
#include "world/Building.h"

namespace {

using LevelUp = MenuLayerHUDLevelUp;

// Registers on construction and so counts only later closings. A test has to create it after the
// levels it passes on the way.
struct CloseCounter : Referable {
  CloseCounter() {
    EventManager::Instance().RegisterForEvent({this, &CloseCounter::Count}, GameEvents::GAME_EVENT_LEVEL_UP_CLOSED);
  }
  void Count() { count++; }
  int count = 0;
};

class LevelUpScreen : public Player {
 protected:
  static Economy& Wallet() { return Economy::Instance(); }
  // Dereferences the table's answer, so ask only for a level that has a reward.
  static const ResourceBundle& RewardOf(int level) { return *ExperienceDatabase::Instance().GetReward(level); }
  // Awards exactly the missing experience, so one call earns one level. The condition it polls
  // also acts, as it taps any message box it finds.
  void ReachNextLevel() {
    Wallet().AwardXP(Wallet().XpToNextLevel());
    // The story of the last level may still be showing, and its last message waits for a tap.
    const auto hasAppeared = [this] {
      if (const auto message = Screen::FindButton(MenuLayerMessage::eMessageBox)) Tap(*message);
      return isOnPage(Page::LevelUp);
    };
    ASSERT_TRUE(WaitUntil(hasAppeared, 30));
    Pass(1);
  }
};

TEST_F(LevelUpScreen, WinsOverThePanelOfTheTapThatEarnedItAndBringsTheWonVillager) {
  LoadVillage("EarlyGame");
  // Climbs until the level ahead brings a villager. The condition reads the reward of the next
  // level, so the loop stops one short and leaves that level to the tap on the workshop.
  while (RewardOf(Wallet().XpLevelTruncated() + 1).m_People == 0) {
    ReachNextLevel();
    PressBack();
    Settle();
  }
  const Ref<Building> workshop = World().FindBuildingByID("Workshop");
  Pass(20);
  workshop->StartUpgrade();
  Skip(24 * 3600);
  Settle();
  // One point short, so the experience for tapping the finished upgrade crosses the threshold.
  // Level, coins and population are read before that tap changes them.
  Wallet().SetXp(Wallet().XpForNextLevel() - 1);
  const int level = Wallet().XpLevelTruncated() + 1, coins = Wallet().Coins();
  const int villagers = World().GetPeopleManager().GetPopulationCount();
  const CloseCounter closes;

  TapBuilding(workshop);
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Screenshot("levelup");
  EXPECT_EQ(Screen::Read("LevelDisplay"), "Level " + std::to_string(level));
  EXPECT_EQ(Screen::Read("VAR:Rewards1"), std::to_string(RewardOf(level).m_Coins));
  EXPECT_FALSE(Screen::FindButton(LevelUp::eShare)) << "there is no network to share with";
  EXPECT_NEAR(Screen::PositionOf("OK_Button")->x, float(Drawing::GetWidth()) / 2, 2);

  Press(LevelUp::eClose);
  ASSERT_TRUE(WaitForPopup(Popup::Generic));
  Press(MenuLayerGenericPopup::eButtonOne);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  EXPECT_EQ(closes.count, 1);
  EXPECT_EQ(Wallet().Coins(), coins + RewardOf(level).m_Coins);
  EXPECT_EQ(World().GetPeopleManager().GetPopulationCount(), villagers + 1);
  EXPECT_FALSE(AICharacter::GetGlobalCelebration());
}

TEST_F(LevelUpScreen, WaitsUntilTheLoadScreenHasFaded) {
  ASSERT_TRUE(Restart());
  ASSERT_FALSE(MenuLayerLoadScreen::GetInstance()->IsFullyHidden());
  Wallet().AwardXP(Wallet().XpToNextLevel());
  // Waits for the start of the page change, not for the finished page: at that moment the load
  // screen must already be gone.
  ASSERT_TRUE(WaitUntil(isChangingPage));
  EXPECT_TRUE(MenuLayerLoadScreen::GetInstance()->IsFullyHidden());
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Press(LevelUp::eClose);
  EXPECT_TRUE(WaitForPage(Page::HUD));
}

TEST_F(LevelUpScreen, ComesOnceAfterTheNextStartWhenTheGameEndedBeforeIt) {
  const auto countCelebrations = [] { return StatsManager::Instance().GetStat(StatsManager::StatID_LevelUp); };
  World().GetPeopleManager().CreatePeople(30, false);  // a full camp is paid pearls instead of the villager of level 4
  Wallet().SetXp(Wallet().GetXpForLevel(3));
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  PressBack();
  Settle();

  // std::function gives the two lambdas a common type. They run in order from level 3, so the
  // first earns level 4 and the second level 5.
  const std::function<bool()> endings[] = {
      [&] {  // with the experience still on its way to the HUD
        Wallet().AwardXP(Wallet().XpToNextLevel(), Vector3(0));
        return Restart();
      },
      [&] {
        return RestartAfterKill([&] {
          MenuLayer2DSpotlight::GetInstance()->SetLetterBox(true);  // hides the screen until the game has saved
          Wallet().AwardXP(Wallet().XpToNextLevel());
          Pass(15);
        });
      }};
  for (const auto& end : endings) {
    // Read before the ending, because the reward has to show up in the balance exactly once, on
    // whichever side of the restart it is paid.
    const int level = Wallet().XpLevelTruncated() + 1, coins = Wallet().Coins(), pearls = Wallet().Premium();
    const auto celebrations = countCelebrations();
    SCOPED_TRACE("level " + std::to_string(level));
    ASSERT_TRUE(end());
    ASSERT_TRUE(WaitForPage(Page::LevelUp));
    Pass(1);
    Screenshot("levelup-after-restart");
    EXPECT_EQ(Screen::Read("LevelDisplay"), "Level " + std::to_string(level));
    EXPECT_EQ(Wallet().Coins(), coins + RewardOf(level).m_Coins);
    // Compared with what the wallet really gained, so a reward that is shown but not paid fails
    // here.
    EXPECT_EQ(Screen::Read("VAR:Rewards1"), std::to_string(Wallet().Coins() - coins));
    EXPECT_EQ(Screen::Read("VAR:Rewards2"), std::to_string(Wallet().Premium() - pearls));
    EXPECT_FALSE(Screen::Shows("VAR:Rewards3"));

    // A second restart must not bring the page back: the statistic may rise by only 1 over both.
    ASSERT_TRUE(Restart());
    Settle();
    EXPECT_EQ(countCelebrations(), celebrations + 1);
  }
}

TEST_F(LevelUpScreen, ComesBeforeThePopupsOfTheNextStart) {
  Wallet().AwardXP(Wallet().GetXpForLevel(4), Vector3(0));  // brings a villager, who is announced too
  ASSERT_TRUE(Restart(3 * 24 * 3600));
  ASSERT_TRUE(WaitForPage(Page::LevelUp));
  Pass(2);
  EXPECT_FALSE(isPopupShown());
  PressBack();
  // isPopupShown can also be given a popup, so a lambda calls it without one.
  ASSERT_TRUE(WaitUntil([] { return isPopupShown(); }, 30));
  EXPECT_TRUE(isPopupShown(Popup::SeasonChanged));
  PressBack();
  EXPECT_TRUE(WaitForPopup(Popup::Generic)) << "the new villager";
}

class LevelUpScreenWithServices : public LevelUpScreen {
 protected:
  FakeServices m_services;
};

TEST_F(LevelUpScreenWithServices, AWatchedAdvertDoublesTheCoinsOnceOnEveryWayOut) {
  // The advert reports its success twice, yet the prize may double only once: 50 coins would
  // become 100, not 150 or 200.
  m_services.adverts.answer = FakeAnswer::eSucceedTwice;
  const std::function<void()> waysOut[] = {[&] { Press(LevelUp::eClose); }, [&] { PressBack(); },
                                           [&] { ASSERT_TRUE(Restart()); }};
  for (const auto& leave : waysOut) {
    const int before = Wallet().Coins(), prize = RewardOf(Wallet().XpLevelTruncated() + 1).m_Coins;
    ReachNextLevel();
    // The first press on close brings the advert offer instead of leaving the page.
    Press(LevelUp::eClose);
    Pass(.5);
    Screenshot("levelup-advert");
    Press(LevelUp::eAdvertYes);
    Pass(2);
    EXPECT_EQ(Screen::Read("VAR:Rewards1"), std::to_string(2 * prize));
    EXPECT_FALSE(Screen::FindButton(LevelUp::eAdvertYes));
    leave();
    Settle();
    EXPECT_EQ(Wallet().Coins(), before + 2 * prize);
  }
}

TEST_F(LevelUpScreenWithServices, TheOfferCanBeLeftOpenOrDeclined) {
  const int before = Wallet().Coins();
  ReachNextLevel();
  Press(LevelUp::eClose);
  Pass(.5);
  // Leaves with the offer unanswered; the next level-up page must start without that box.
  PressBack();
  Settle();

  ReachNextLevel();
  Screenshot("levelup-share");
  EXPECT_FALSE(Screen::FindButton(LevelUp::eAdvertNoThanks)) << "the box outlived the page";
  m_services.social.isLoggedIn = true;
  Press(LevelUp::eShare);
  EXPECT_TRUE(WaitUntil([&] { return m_services.social.shared.size() == 1; }));
  Press(LevelUp::eClose);
  Press(LevelUp::eAdvertNoThanks);
  ASSERT_TRUE(WaitForPage(Page::HUD));
  // Each reward is paid once and neither is doubled. The sum names levels 2 and 3, so the test
  // relies on a start at level 1.
  EXPECT_EQ(Wallet().Coins(), before + RewardOf(2).m_Coins + RewardOf(3).m_Coins);
}

}  // namespace
