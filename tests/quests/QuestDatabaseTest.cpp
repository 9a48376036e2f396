/*
 * Loads small hand-written tables into a local QuestDatabase and checks how the columns of a row
 * become quest data, then walks the tutorial rows of the shared instance. The errors that the
 * tables should cause are announced before LoadTable parses the text.
 */
#include "play/Player.h"
#include "quests/QuestDatabase.h"

namespace {

using QuestTables = Player;

TEST_F(QuestTables, AmountsScaleWithTheLevelsAboveTheMinimumAndRewardsWithTheLevel) {
  ExpectError("has no column");  // a table with only what the test needs
  QuestDatabase tables;
  tables.LoadTable(QuestDatabase::eCampfire,
                   "QUEST_ID,QUEST_TYPE,XP_LEVEL_MIN,QTY_NEEDED,QTY_NEEDED_PER_LEVEL,QTY_NEEDED_PER_LEVEL_MAX,"
                   "COIN_REWARD_PER_LEVEL,TIMER_MINS\n"
                   "Scaled,Message,3,,2.5,,1.5,2.5\nCapped,Message,3,,2.5,8,,0.01\nFixed,Message,3,5,2.5,,,\n");
  // With 2.5 per level and a minimum of 3, level 7 needs 4 * 2.5 = 10, which Capped limits to 8,
  // while level 3 still needs 2.5, rounded to 3. Coins use the level itself: 7 * 1.5 = 10.5 gives
  // 11. A timer of 0.01 minutes is 0.6 seconds and ends up as 0.
  const struct {
    const char* id;
    int level, needed, coins, seconds;
  } cases[] = {{"Scaled", 3, 3, 5, 150}, {"Scaled", 7, 10, 11, 150}, {"Capped", 7, 8, 0, 0}, {"Fixed", 7, 5, 0, 0}};
  for (const auto& [id, level, needed, coins, seconds] : cases) {
    SCOPED_TRACE(id);
    const QuestData& row = *tables.GetCampfireQuestById(id);
    EXPECT_EQ(row.CalculateQuantityNeeded(level), needed);
    EXPECT_EQ(row.CalculateRewardCoins(level), coins);
    EXPECT_EQ(row.m_TimerInSecs, seconds);
  }
}

TEST_F(QuestTables, ARowWaitsForItsBuildingAndBrokenRowsAreDropped) {
  ExpectError("has no column");  // a table with only what the test needs
  ExpectError("Quest type not found: QuestTypeNonsense");
  ExpectError("Error parsing");
  ExpectError("Duplicate Quest ID: Early");
  QuestDatabase tables;
  tables.LoadTable(QuestDatabase::eCampfire,
                   "QUEST_ID,QUEST_TYPE,XP_LEVEL_MIN,XP_LEVEL_MAX,ITEM_NEEDED,PRE_REQUISITE,DATA\n"
                   "Early,Build,2,4,Smithy,^,\nUnknown,Nonsense,1,9,,,\nNoLevel,Upgrade,1,9,Store,,\n"
                   "BadLevel,Upgrade,1,9,Store;two,,\nBadData,XPLevel,1,9,,,three\nNext,Upgrade,1,9,Store;2,^,\n"
                   "Early,Message,1,9,,,\n");
  EXPECT_EQ(tables.GetAllCampfireQuests().size(), 3u);
  const QuestData& early = *tables.GetCampfireQuestById("Early");
  // The row asks for levels 2 to 4, but its Smithy moves the range to 10 and 11, so the range is
  // not left empty.
  EXPECT_EQ(early.m_MinLevel, 10);
  EXPECT_EQ(early.m_MaxLevel, 11);
  EXPECT_EQ(early.m_PreReq, "");
  // The ^ leads back to Early, past the broken rows in between; on the first row it gives no
  // prerequisite.
  EXPECT_EQ(tables.GetCampfireQuestById("Next")->m_PreReq, "Early");
  EXPECT_EQ(tables.GetCampfireQuestById("Next")->GetResourceNameTag(), "Store");
}

// A step starts only when another one retires, and a step that expires is never retired.
TEST_F(QuestTables, EveryTutorialStepFollowsAnEarlierOneAndHasNoTimer) {
  OrderedMap<bool> earlier;
  for (const QuestData& row : QuestDatabase::Instance().GetTutorialQuests()) {
    // The first row must have no prerequisite, and a later one must name a row already passed,
    // which also rules out cycles.
    EXPECT_TRUE(earlier.IsEmpty() ? row.m_PreReq.empty() : earlier.Has(row.m_PreReq)) << row.m_Id;
    EXPECT_LE(row.m_TimerInSecs, 0) << row.m_Id;
    earlier.Add(row.m_Id);
  }
  EXPECT_TRUE(earlier.Has("TutorialComplete"));
}

}  // namespace
