/*
 * Raises statistics and follows them through the achievements: stars fall due, are claimed in the
 * panel, pay pearls, survive a restart and are reported to the platform. The achievements belong
 * to a shared database and the counts to the StatsManager, so the tests change the statistics
 * rather than the achievements and let the panel or the reporting pick up the result. The last
 * test parses a table of its own instead.
 */
#include <algorithm>
#include <climits>

#include "Kiv/Menus/MenuScrollPanel.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "hud/panels/MenuLayerHUDAchievements.h"
#include "play/FakeServices.h"
#include "play/MenuPlayer.h"
#include "quests/rewards/AchievementManager.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "services/platform/MobilePlatform.h"

namespace {

using Panel = MenuLayerHUDAchievements;

class Achievements : public MenuPlayer {
 protected:
  static AchievementData& Get(size_t index) { return AchievementsDatabase::Instance().GetAchievements()[index]; }
  // Only the first statistic of the achievement is raised, which is enough because an
  // achievement's count is the sum of its statistics.
  static void Count(const AchievementData& achievement, int amount) {
    StatsManager::Instance().AddToStat(achievement.m_StatIDs[0], float(amount));
  }

  FakeServices m_services;
};

TEST_F(Achievements, StarsAreClaimedOneByOneAndKeptOverARestart) {
  AchievementData& water = Get(0);
  // The first achievement gets the amount of its third target, so its three stars are due
  // together; the second has one star waiting and the third only progress.
  Count(water, water.m_Counts[2]);
  Count(Get(1), Get(1).m_Counts[0]);
  Count(Get(2), 30);
  OpenFromBell(Page::Achievements);
  EXPECT_EQ(Screen::Read("Row2/VAR:Progress"), "30 / " + std::to_string(Get(2).m_Counts[0]));
  EXPECT_FALSE(Screen::FindButton(Panel::eClaim2));

  int pearls = Economy::Instance().Premium();
  // The same button serves the three stars in turn. Each press must pay one reward and light one
  // star, so the expected pearls are added up along the way.
  for (int star = 1; int reward : water.m_Rewards) {
    EXPECT_FALSE(Screen::Shows(numbered("Row0/Star#", star)));
    Press(Panel::eClaim0);
    EXPECT_EQ(Economy::Instance().Premium(), pearls += reward);
    EXPECT_TRUE(Screen::Shows(numbered("Row0/Star#", star++)));
  }
  Screenshot("achievements");
  for (const char* part : {"Row0/Claim_Null", "Row0/ProgressBG", "Row0/Reward_Null"})
    EXPECT_FALSE(Screen::Shows(part)) << part;
  Press(Panel::eExit);
  ASSERT_TRUE(WaitForPage(Page::HUD));

  Scenes::Pause(true);
  Scenes::Clear();
  // The claims are kept in the shared database, which outlives the scenes. Without this line the
  // check below would pass even if nothing had been saved.
  water.m_Claimed = {};  // as in a new process
  ASSERT_TRUE(StartWithLessons());
  EXPECT_TRUE(water.HasClaimedAllStars());
  EXPECT_TRUE(Get(1).IsWaitingToClaimStar());
}

TEST_F(Achievements, AStarTakesNoPearlsFromAPlayerWhoHasTheMost) {
  Count(Get(0), Get(0).m_Counts[0]);
  OpenFromBell(Page::Achievements);
  // Adding the reward to the highest possible number would overflow into a negative one. The star
  // is still claimed, and the pearls stay at the limit.
  Economy::Instance().SetPremium(INT_MAX);
  Press(Panel::eClaim0);
  EXPECT_TRUE(Get(0).m_Claimed[0]);
  EXPECT_EQ(Economy::Instance().Premium(), INT_MAX);
}

// Seasons change at midnight UTC, when most players have closed the game.
TEST_F(Achievements, ASeasonThatChangesWhileTheGameIsClosedCountsOnce) {
  constexpr double kHour = 3600, kDay = 24 * kHour;
  const AchievementData& seasons =
      *std::ranges::find(AchievementsDatabase::Instance().GetAchievements(), "SEASONED", &AchievementData::m_ID);
  const int before = seasons.GetCount();
  // The counts add up over the restarts. An hour away adds nothing, and ten days add one change,
  // just as three days do.
  for (const auto& [away, count] : {std::pair{3 * kDay, 1}, {kHour, 1}, {10 * kDay, 2}, {0., 2}}) {
    ASSERT_TRUE(Restart(away));
    EXPECT_EQ(seasons.GetCount() - before, count) << "after " << away / kDay << " days away";
  }
  EXPECT_TRUE(seasons.IsWaitingToClaimStar());

  StatsManager::Instance().SetStat(seasons.m_StatIDs[0], 0);  // as older versions saved it
  ASSERT_TRUE(Restart(3 * kDay));
  // Two changes were counted before the statistic was cleared. They must not be lost, so the next
  // change makes three.
  EXPECT_EQ(seasons.GetCount() - before, 3);
}

TEST_F(Achievements, AfterScrollingAClaimPaysTheAchievementInThatRow) {
  AchievementData& last = AchievementsDatabase::Instance().GetAchievements().back();
  OpenFromBell(Page::Achievements);
  Count(last, last.m_Counts[0]);
  const Vector2 middle = *Screen::PositionOf("ScrollArea"), reach(0, middle.y / 2);
  for (int swipe = 0; swipe < 16; swipe++) Drag(middle - reach, middle + reach);
  Pass(2);
  Screenshot("achievements-end");

  // The list reuses five rows, so an achievement appears in the row of its index modulo 5. With 12
  // achievements, for example, the last has index 11 and sits in row 1.
  const size_t slot = (AchievementsDatabase::Instance().GetAchievements().size() - 1) % 5;
  EXPECT_EQ(Screen::Read(numbered("Row#/AchievementTitle", int(slot))), phrase(last.GetTitleTag()));
  // The button belongs to the row and not to the achievement, so after scrolling it must pay
  // whatever the row shows now.
  Press(Panel::eClaim0 + int(slot));
  EXPECT_TRUE(last.m_Claimed[0]);
  PressBack();
  ASSERT_TRUE(WaitForPage(Page::HUD));

  // A second star falls due at the end of the list. Its button can be found without a swipe only
  // if the panel scrolls there as it opens.
  Count(last, last.m_Counts[1]);
  OpenFromBell(Page::Achievements);
  Pass(2);
  EXPECT_TRUE(Screen::FindButton(Panel::eClaim0 + int(slot))) << "the list opens at the first star to claim";
}

TEST_F(Achievements, ChangedAchievementsAreReportedOnceThePlayerIsSignedIn) {
  auto& reported = m_services.achievements.reported;
  AchievementManager::Instance().Authenticate();
  Count(Get(0), Get(0).m_Counts[0] / 2);
  Pass(.2);
  EXPECT_TRUE(reported.empty()) << "only one vendor signs in";

  MobilePlatform::SetVendor(MobilePlatform::eGoogle);
  AchievementManager::Instance().Authenticate();
  Pass(.2);
  // Only achievements whose count has changed since the sign-in are sent, so the statistic that
  // belongs to none adds no report.
  Count(Get(0), 1);
  StatsManager::Instance().AddToStat("CountedByNoAchievement", 1);
  Pass(.2);
  ASSERT_EQ(reported.size(), 1u);
  EXPECT_EQ(reported[0].id, Get(0).m_GoogleID);
  EXPECT_EQ(reported[0].percent, 0) << "that vendor only takes unlocks";

  // The half and the extra one are already counted, so this goes past the target, and the report
  // must still say 100.
  Count(Get(0), Get(0).m_Counts[0]);
  Pass(.2);
  EXPECT_EQ(reported.back().percent, 100);
  // The vendor is static and would otherwise stay set for later tests.
  MobilePlatform::SetVendor({});
}

TEST_F(Achievements, MalformedRowsAreHandledAndStarsWithoutATargetAreReported) {
  ExpectError("has no column");  // a table with only what the test needs
  ExpectError("Star 2 of the achievement Free has a reward but no target");
  AchievementsDatabase table;
  table.LoadFromData(
      "INTERNAL_ID,STAT_ID,1_STAR_TARGET,2_STAR_TARGET,2_STAR_PREMIUM\n"
      "Sum,A;;B,10,10,1\n"
      "Free,A,1,,1\n",
      true);
  // Each statistic loses its fraction before the sum: 2 + 3 = 5 of 10 gives .5, while 2.7 + 3.9
  // would give .66. The empty name between the semicolons adds nothing.
  StatsManager::Instance().SetStat("A", 2.7f);
  StatsManager::Instance().SetStat("B", 3.9f);
  AchievementData& sum = table.GetAchievements()[0];
  EXPECT_EQ(sum.GetCompletionRatio(), .5f);
  // Nothing is due at 5 of 10, and Claim says so with -1.
  EXPECT_EQ(sum.Claim(), -1);

  StatsManager::Instance().SetStat("B", 8);
  EXPECT_EQ(sum.Claim(), 1);
  // The span between the two targets is 0, so a ratio taken over it would divide by zero; the
  // result must be 1.
  EXPECT_EQ(sum.GetCompletionRatio(), 1) << "two equal targets";
}

}  // namespace
