/*
 * Loads rule tables with empty, malformed and repeated cells and checks which value each one turns
 * into. The building and level tables are parsed from text into databases local to the test, and
 * the settings are read from files that the test writes to its data folder. The calendar test
 * needs no table but sets the shared clock by hand.
 */
#include "DataFolder.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Clock.h"

namespace {

TEST(BuildingRulesTest, InvalidCellsGetDefaults) {
  EconomyDatabase rules;
  rules.LoadFromData(
      "ID,Level,Tier,BuildTimeMins,RemovalTimeMins,BuildCostCoins,BuildCapHard,HP,BuildResourceA,QtyA,BuildResourceB,"
      "QtyB,HarvestAction1,CanBePlacedByPlayer,PurchaseDateRestrictionStart,PurchaseDateRestrictionEnd\n"
      "Hut,1,,1.5,1.5,12.9,,7.9,Coral,3,Coral,9,NoSuchAction,yes,31/02,05/03\n"
      "Hut,1,,9,9,999,9,9,,,,,,,,\n"
      "Hut,1,2,,,20,,,,,,,,,,\n"
      "Hut,1,2,,,30,,,,,,,,,,\n"
      "Hut,3,,soon,1e99,many,none,-,,5,Rope,x,,nobody\n",
      true);
  const EconomyLevelData& first = *rules.GetEntry("Hut", 1);
  EXPECT_EQ(first.GetBuildTime(), 90);
  // Both times are 1.5 minutes in the table: building keeps the fraction and takes 90 seconds,
  // removal drops it and takes 60.
  EXPECT_EQ(first.m_RemovalTimeSecs, 60) << "whole minutes only";
  EXPECT_EQ(first.m_BuildCostCoins, 12) << "the second row of a level is ignored";
  EXPECT_EQ(first.m_HP, 7);
  // A resource named twice in a row keeps its first quantity, so Coral costs 3 and neither 9 nor
  // 12.
  EXPECT_EQ(first.m_ResourceCosts, (OrderedMap<int>{{"Coral", 3}}));
  EXPECT_TRUE(first.m_HarvestActions.empty());
  EXPECT_TRUE(first.m_CanBePlacedByPlayer);
  EXPECT_FALSE(first.IsDateRestricted()) << "there is no such day";
  // The argument 1 reaches the row whose Tier is 2. Two rows have that tier and the first one
  // counts, hence 20 and not 30.
  EXPECT_EQ(first.GetTierData(1).m_BuildCostCoins, 20);

  // A level below the first is read as level 1, whereas a gap in the table, such as level 2, gives
  // null.
  EXPECT_EQ(rules.GetEntry("Hut", -5), &first);
  EXPECT_EQ(rules.GetEntry("Hut", 2), nullptr);
  EXPECT_EQ(rules.GetEntry("Castle", 1), nullptr);
  const EconomyLevelData& third = *rules.GetEntry("Hut", 3);
  EXPECT_EQ(third.GetBuildTime() + third.m_RemovalTimeSecs + third.m_BuildCostCoins, 0);
  EXPECT_EQ(third.m_HardCap, -1);
  // The quantity 5 has no resource beside it and is dropped; Rope has a name but an unreadable
  // quantity and stays with 0.
  EXPECT_EQ(third.m_ResourceCosts, (OrderedMap<int>{{"Rope", 0}}));
}

TEST(BuildingRulesTest, BuildingsCanBeLimitedToCertainDays) {
  Clock::SetManual(true);
  // The first and the last day both count. From 20 December to 5 January there are 12 days in the
  // old year and 5 in the new one, 17 in all; on 31 December 1 + 5 = 6 are left.
  const struct {
    int month, day;
    const char *start, *end;
    int daysLeft;  // 0: not sold
  } cases[] = {
      {12, 1, "20/12", "05/01", 0}, {12, 20, "20/12", "05/01", 17}, {12, 31, "20/12", "05/01", 6},
      {6, 4, "01/06", "05/06", 2},  {6, 5, "01/06", "05/06", 1},    {6, 6, "01/06", "05/06", 0},
      {1, 2, "20/12", "05/01", 0},  // "20/12" means the one of the current year
  };
  for (const auto& [month, day, start, end, daysLeft] : cases) {
    // The calendar values are meant as local time, so the offset is subtracted; noon keeps the
    // date well away from midnight.
    Clock::SetDate(fromCalendar({2023, month, day, 12}) - Clock::GetLocalOffset());
    CalendarWindow window;
    window.Read(start, end);
    EXPECT_TRUE(window.IsSet());
    EXPECT_EQ(window.GetDaysLeft(), daysLeft) << day << "/" << month;
  }
}

TEST(LevelTableTest, LevelsBeyondTheTableReadItsLastRow) {
  ExperienceDatabase levels;
  EXPECT_EQ(levels.GetXpThreshold(1), -1);
  EXPECT_EQ(levels.GetRawXPData(1), nullptr);
  // Even an empty table gives a reward object, so callers can read it without a check for null.
  EXPECT_TRUE(levels.GetReward(1)->m_Resources.IsEmpty());

  // Rows count as levels 1, 2 and 3 in the order in which they stand, whatever the Level column
  // says, and the remark takes no place.
  levels.LoadFromData(
      "Level,Threshold,MaxQuests,Reward1,Qty1,Reward2,Qty2,Reward4,Qty4\n"
      "5,0,3,Coins,20,coins,5,Lost,1\n"
      "// a remark\n"
      "2,100,4,Rope,,Rope,7,,\n"
      "9,300,x,PEOPLE,2,,,,\n",
      true);
  EXPECT_EQ(levels.GetXpThreshold(0), -1);
  EXPECT_EQ(levels.GetXpThreshold(2), 100);
  EXPECT_EQ(levels.GetXpThreshold(7), 300);
  EXPECT_EQ(levels.GetMaxQuests(0), 5);
  EXPECT_EQ(levels.GetMaxQuests(9), 0);
  // Reward names ignore case, and repeated coins add up: 20 + 5.
  EXPECT_EQ(levels.GetReward(1)->m_Coins, 25);
  EXPECT_TRUE(levels.GetReward(1)->m_Resources.IsEmpty());
  // Resources do not add up as coins do: the first Rope has no quantity and gives 0, and the
  // second one with 7 is ignored.
  EXPECT_EQ(levels.GetReward(2)->m_Resources, (OrderedMap<int>{{"Rope", 0}}));
  EXPECT_EQ(levels.GetReward(3)->m_People, 2);
  // Unlike the thresholds, rewards are not repeated from the last row, or each further level would
  // bring two more people.
  EXPECT_EQ(levels.GetReward(4)->m_People, 0);
  EXPECT_EQ(levels.GetRawXPData(-4)->GetInteger("Level"), 5);
  EXPECT_EQ(levels.GetRawXPData(99)->GetInteger("Level"), 9);
}

using SettingsTest = DataFolderTest;

TEST_F(SettingsTest, ComeFromSixTablesOfWhichAnyMayBeMissing) {
  // SPACE appears again in the next table, whose value replaces this one. A key that contains two
  // slashes is skipped, even if they are in its middle.
  Write("Database/Settings.GameplaySettings.csv",
        "Key,Value\nSPACE,50\n//OFF,1\nA//B,1\nPART,-2.9\nANSWER,Yes\nONE,1.0\nNO,no\n");
  Write("Database/Settings.WellBeing.csv", "Key,Value\nSPACE,60\n\n");
  Write("Database/Settings.StartingItems.csv", "ResourceID,Qty\ncoins,100\nWood,20\n");
  Write("Database/Settings.PeopleCosts.csv", "ExistingPeople,CostCoins\n5,30\n10,70\n");

  SettingsDatabase settings;
  settings.LoadDatabase();
  EXPECT_EQ(settings.GetIntSetting("SPACE"), 60);
  // The fraction is cut off towards zero, so -2.9 becomes -2 and not -3.
  EXPECT_EQ(settings.GetIntSetting("PART"), -2);
  EXPECT_EQ(settings.GetIntSetting("//OFF") + settings.GetIntSetting("A//B") + settings.GetIntSetting("NOWHERE"), 0);
  EXPECT_EQ(settings.GetStringSetting("ANSWER"), "Yes");
  EXPECT_TRUE(settings.GetBoolSetting("ANSWER") && settings.GetBoolSetting("ONE"));
  EXPECT_FALSE(settings.GetBoolSetting("NO") || settings.GetBoolSetting("NOWHERE"));
  EXPECT_EQ(settings.GetStartingBundle()->m_Coins, 0) << "starting money comes from the settings";
  EXPECT_EQ(settings.GetStartingBundle()->m_Resources, (OrderedMap<int>{{"Wood", 20}}));
  EXPECT_FALSE(settings.IsItemATool("Wood"));
  // The price is that of the last row whose ExistingPeople is not above the population: 9 people
  // still pay the 30 of row 5, and fewer than 5 pay nothing.
  for (const auto& [people, price] : {std::pair(-1, 0), {4, 0}, {5, 30}, {9, 30}, {12, 70}})
    EXPECT_EQ(settings.GetNewPersonCost(people), price) << people;
}

}  // namespace
