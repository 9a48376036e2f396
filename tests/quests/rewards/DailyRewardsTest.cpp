/*
 * Plays the daily gift through the running game: the clock is moved by days, the gift popup is
 * awaited and claimed, and the change in coins, crates or villagers is compared with the reward
 * table. The helpers work on singletons for settings, rewards and economy, so a balance has to be
 * read before the claim and compared after a pause for the payout. A derived fixture adds fake
 * services, whose advert answer is set before an offer is watched.
 */
#include "Kiv/SVG/SceneTools.h"
#include "economy/Economy.h"
#include "economy/PeopleManager.h"
#include "economy/SettingsDatabase.h"
#include "play/FakeServices.h"
#include "play/Player.h"
#include "quests/rewards/DailyRewardsManager.h"
#include "screens/popups/MenuLayerDailyRewardsPopup.h"
#include "screens/popups/MenuLayerScavengePopup.h"
#include "screens/shared/MenuLayerMessage.h"

namespace {

using Gift = MenuLayerDailyRewardsPopup;
constexpr double kDay = 24 * 3600;

class DailyRewards : public Player {
 protected:
  void SetUp() override {
    Player::SetUp();
    AllowGifts(true);
  }
  // Gifts are switched through the least level they need: 1 admits the player of these tests, 2 is
  // still too high.
  static void AllowGifts(bool allow) {
    SettingsDatabase::Instance().SetSetting("DAILY_REWARD_MIN_XP_LEVEL", allow ? "1" : "2");
  }
  static DailyRewardsManager& Rewards() { return DailyRewardsManager::Instance(); }
  static int Coins() { return Economy::Instance().Coins(); }
  // Expected amounts come from the table in use, so changed rewards need no change here. The table
  // must have a row for a day, since the result is dereferenced.
  static int CoinsOfDay(int day) { return DailyRewardDatabase::Instance().GetDataForDay(day)->GetCoins(); }

  // Closes the season's and the calendar's popups until the gift comes. False when it does not.
  bool WaitForGift() {
    // Popups other than the gift are closed one by one, and the wait starts anew after each. The
    // gift itself stays open for the caller.
    while (WaitUntil([] { return isPopupShown(); }, 4)) {
      Pass(1);
      if (isPopupShown(Popup::DailyRewards)) return true;
      PressBack();
      Pass(.3);
    }
    return false;
  }
  void ComeBackOnStreakDay(int day) {
    Json yesterday;
    // The state is loaded as if the previous gift had been taken: for day 7 it holds 6, and the
    // skipped day makes 7 due.
    yesterday.Set("RewardDay", day - 1);
    Rewards().DeSerialize(yesterday);
    Skip(kDay);
    ASSERT_TRUE(WaitForGift());
  }
  void TapCrate(const char* name) {
    const Vector3 position = World().GetObject().FindRecursive(name)->GetPosition();
    // The camera moves first, because OnScreen has to give the place where the crate appears when
    // it is tapped.
    LookAt(position);
    Screenshot(name);
    Tap(OnScreen(position + Vector3(0, .5f, 0)));
  }
};

TEST_F(DailyRewards, TheStreakFollowsTheDays) {
  // The rows build on each other, and daysLater counts from the row before. With the start as day
  // 0, gift 3 comes on day 5, the clock goes back to 4, and day 5 comes again with gift 4: the
  // count follows the clock back instead of waiting for a later date. Day 6 is then missed, so day
  // 7 starts again at 1.
  constexpr struct {
    int daysLater;
    bool hasLevel;
    int giftDay;  // 0 for no gift
    const char* why;
  } kVisits[] = {
      {0, true, 0, "the day on which the level was reached is used up"},
      {1, true, 0, "the first day only starts the count"},
      {1, true, 1, ""},
      {0, true, 0, "one gift a day"},
      {1, true, 2, ""},
      {1, false, 0, "the level is too low"},
      {1, true, 3, "that day left the streak alone"},
      {-1, true, 0, "the clock was set back"},
      {1, true, 4, "and has caught up"},
      {2, true, 1, "a day was missed"},
      {-30, true, 0, "the clock was set far back"},
      {1, true, 2, "the streak goes on from there"},
  };
  for (const auto& [daysLater, hasLevel, giftDay, why] : kVisits) {
    SCOPED_TRACE(why);
    AllowGifts(hasLevel);
    Skip(daysLater * kDay);
    ASSERT_EQ(WaitForGift(), giftDay > 0);
    if (giftDay == 0) continue;
    EXPECT_EQ(Screen::Read("Slot1_NULL/DayCount"), "Day " + std::to_string(giftDay));
    const int coins = Coins();
    Press(Gift::eClaim);
    Pass(1.5);
    EXPECT_EQ(Coins() - coins, CoinsOfDay(giftDay));
  }
}

TEST_F(DailyRewards, TheGiftWaitsUntilAMessageHasBeenRead) {
  Skip(kDay);  // starts the count
  EXPECT_FALSE(WaitForGift());
  MenuLayerMessage::ParseAndQueueMessage("TutorialWellBeing1:right");
  Skip(kDay);
  // The day is due, but the queued message holds the gift back. Once the queue is empty, the gift
  // comes without another skipped day.
  EXPECT_FALSE(WaitForGift());
  while (MenuLayerMessage::GetMessageQueueCount() > 0) Press("VAR:MsgRight");
  EXPECT_TRUE(WaitForGift());
}

TEST_F(DailyRewards, AnUnpaidGiftComesAgainAndEscClaimsIt) {
  ComeBackOnStreakDay(1);
  Screenshot("gift");
  const int coins = Coins();
  startPage(Page::Settings);
  ASSERT_TRUE(WaitForPage(Page::Settings));
  PressBack();
  ASSERT_TRUE(WaitForGift());
  // The first popup after a restart gets up to 20, as loading may outlast the 4 that WaitForGift
  // allows.
  ASSERT_TRUE(Restart() && WaitUntil([] { return isPopupShown(); }, 20) && WaitForGift());
  EXPECT_EQ(Coins(), coins);

  // The second press must not pay again: the balance may grow by one gift only.
  PressBack();
  PressBack();
  Screenshot("gift-claimed");
  Pass(1.5);
  EXPECT_FALSE(WaitForGift());
  EXPECT_EQ(Coins() - coins, CoinsOfDay(1));
}

TEST_F(DailyRewards, RaysAndGlowStayBehindTheGiftAndFadeWithIt) {
  ComeBackOnStreakDay(1);
  PressBack();
  SVGEntity& gift = *Screen::Find("ResourceIcon_Blank");
  auto& burst = static_cast<SVGEntity&>(*Screen::Find("FX_Burst")->LastChild());
  auto& sprites = Scenes::CreateObject("Sprites").AddComponent<SpriteRecorder>();
  const float start = gift.GetWorldPosition().x;
  for (int frame = 0; frame < 5; frame++) {
    Step();
    sprites.ClearSprites();
    burst.Render();
    for (const size_t quad : {0, 1}) {  // the rays, then the glow
      // Four corners make a quad, so the rays are corners 0 to 3 and the glow 4 to 7. The mean of
      // corners 0 and 3 is the quad's centre, and at() throws if the quad was not drawn.
      const SpriteVertex* corners = &sprites.m_Corners.at(quad * 4);
      EXPECT_NEAR((corners[0].position.x + corners[3].position.x) / 2, gift.GetWorldPosition().x, 1) << frame;
    }
  }
  // A gift that stood still would pass the loop above without proving that the burst follows it.
  EXPECT_GT(gift.GetWorldPosition().x, start + 10);

  // Half of the full alpha of 255 is 127.5, hence the limit of 128 for the corners.
  ASSERT_TRUE(WaitUntil([&] { return gift.GetRenderColour().a < .5f; }));
  sprites.ClearSprites();
  burst.Render();
  ASSERT_FALSE(sprites.m_Corners.empty());
  for (const SpriteVertex& corner : sprites.m_Corners) EXPECT_LT(corner.colour.a, 128);
}

TEST_F(DailyRewards, AGiftThatIsOpenAtMidnightLeavesTheNextOneToItsDay) {
  ComeBackOnStreakDay(1);
  // The date changes while the first gift is open. The claim must still pay day 1, and day 2's
  // gift must follow on the same date.
  Skip(kDay);
  const int coins = Coins();
  Press(Gift::eClaim);
  Pass(1.5);
  EXPECT_EQ(Coins() - coins, CoinsOfDay(1));
  ASSERT_TRUE(WaitForGift());
  EXPECT_EQ(Screen::Read("Slot1_NULL/DayCount"), "Day 2");
}

TEST_F(DailyRewards, ACrateStandsOnTheIslandUntilItIsOpened) {
  TapCrate("smallGiftCrate");
  EXPECT_FALSE(isPopupShown());

  ComeBackOnStreakDay(2);
  Press(Gift::eClaim);
  // The restart follows the claim without a pause, so the crate has to be in the saved state by
  // then.
  ASSERT_TRUE(Restart());
  Settle();
  EXPECT_FALSE(Rewards().IsLargeCrateAvailable());

  const DailyRewardData contents = *DailyRewardDatabase::Instance().GetSmallCrate(0);
  const int coins = Coins(), items = Economy::Instance().GetResourceAmount(contents.m_Item1);
  TapCrate("smallGiftCrate");
  ASSERT_TRUE(WaitForPopup(Popup::Scavenge));
  Press(MenuLayerScavengePopup::eExit);
  Pass(4);
  EXPECT_EQ(Coins() - coins, contents.GetCoins());
  EXPECT_EQ(Economy::Instance().GetResourceAmount(contents.m_Item1) - items, contents.m_Item1Amount);
  EXPECT_FALSE(Rewards().IsSmallCrateAvailable());
}

// Buildings do not collide with the crates, so the crates must stand on ground where nothing can be built.
TEST_F(DailyRewards, NothingCanBeBuiltOverACrate) {
  constexpr float kReach = .7f;  // half the width of the large crate
  for (const char* name : {"smallGiftCrate", "largeGiftCrate"}) {
    const Vector3 crate = World().GetObject().FindRecursive(name)->GetPosition();
    // Nine points are tried for each crate: its centre, and the corners and edge middles of a
    // square 1.4 wide.
    for (const float x : {-kReach, 0.f, kReach})
      for (const float z : {-kReach, 0.f, kReach})
        EXPECT_FALSE(World().CanTerrainLocationBeBuiltOn(crate.x + x, crate.z + z)) << name << " " << x << " " << z;
  }
}

TEST_F(DailyRewards, ACrateOutlastsMidnightOnlyInTheSessionThatGaveIt) {
  ComeBackOnStreakDay(7);
  Press(Gift::eClaim);
  Pass(1.5);
  Skip(kDay);
  EXPECT_TRUE(Rewards().IsLargeCrateAvailable());
  ASSERT_TRUE(Restart(kDay));
  AllowGifts(true);
  Skip(kDay);
  EXPECT_FALSE(Rewards().IsLargeCrateAvailable());
}

TEST_F(DailyRewards, LaterWeeksPayMoreAndMalformedTablesAreHandled) {
  ExpectError("has no column");  // a table with only what the test needs
  ExpectError("Invalid daily reward data type:week");
  DailyRewardDatabase table;
  EXPECT_FALSE(table.GetDataForDay(1) || table.GetSmallCrate(0));
  table.LoadFromData("ID,Type,Coins\nA,day,10\nB,day,12\nC,week,1\nD,smallCrate,5\nE,smallCrate,15\n", true);
  // With two day rows, days 1, 3, 5 and 99 fall on row A, whose 10 coins must become 10, 15, 20
  // and 20, so the raise ends. Day -3 counts as the first day.
  for (const auto& [day, coins] : {std::pair{-3, 10}, {1, 10}, {2, 15}, {3, 15}, {4, 20}, {5, 20}, {99, 20}})
    EXPECT_EQ(table.GetDataForDay(day)->GetCoins(), coins) << "day " << day;
  // The two crates take turns: after one opened crate comes E with 15, after two D with 5 again. A
  // negative count gives the first.
  for (const auto& [opened, coins] : {std::pair{-1, 5}, {1, 15}, {2, 5}})
    EXPECT_EQ(table.GetSmallCrate(opened)->GetCoins(), coins) << opened;
}

class DailyRewardsWithAdverts : public DailyRewards {
 protected:
  void OpenOffer(int streakDay) {
    ComeBackOnStreakDay(streakDay);
    // Taken before the claim, so that CoinsPaid sees whatever is paid from then on.
    m_coins = Coins();
    Press(Gift::eClaim);
    Pass(.5);
  }
  int CoinsPaid() {
    Pass(2);
    EXPECT_FALSE(isPopupShown(Popup::DailyRewards));
    return Coins() - m_coins;
  }

  FakeServices m_services;
  int m_coins = 0;
};

TEST_F(DailyRewardsWithAdverts, OnlyAWatchedAdvertDoublesTheGift) {
  // An advert that reports success twice must still double the gift only once.
  m_services.adverts.answer = FakeAnswer::eSucceedTwice;
  OpenOffer(1);
  Screenshot("gift-offer");
  Press(Gift::eWatch);
  EXPECT_EQ(CoinsPaid(), 2 * CoinsOfDay(1));

  m_services.adverts.answer = FakeAnswer::eCancel;
  OpenOffer(3);
  Press(Gift::eWatch);
  Press(Gift::eNoThanks);
  EXPECT_EQ(CoinsPaid(), CoinsOfDay(3));

  OpenOffer(5);
  PressBack();
  EXPECT_EQ(CoinsPaid(), CoinsOfDay(5));

  // Day 2 brings a small crate and no coins. The advert adds the large crate, so both can be
  // opened afterwards.
  m_services.adverts.answer = FakeAnswer::eSucceed;
  OpenOffer(2);
  Press(Gift::eWatch);
  EXPECT_EQ(CoinsPaid(), 0);
  EXPECT_TRUE(Rewards().IsSmallCrateAvailable());
  TapCrate("largeGiftCrate");
  EXPECT_TRUE(WaitForPopup(Popup::Scavenge));
}

TEST_F(DailyRewardsWithAdverts, AVillagerDayBringsVillagersInsteadOfItsCoins) {
  ExpectError("has no column");  // a table with only what the test needs
  DailyRewardDatabase::Instance().LoadFromData("ID,Type,Coins,People\nDay8,day,100,1\n", true);
  const auto countVillagers = [this] {
    // Villagers given as a reward may still wait to be claimed, so they are added to the
    // residents. One villager doubled makes the 2 expected below.
    return World().GetPeopleManager().GetPopulationCount() + Economy::Instance().UnclaimedPeopleRewards();
  };
  OpenOffer(8);
  const int villagers = countVillagers();
  Press(Gift::eWatch);
  EXPECT_EQ(CoinsPaid(), 0);
  EXPECT_EQ(countVillagers(), villagers + 2);
}

}  // namespace
