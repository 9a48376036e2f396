/*
 * Derives from small rule tables how long each resource takes to obtain, at which level it appears
 * and which buildings supply it. The settings and tables go into the shared databases first,
 * because CalculateResourceStatistics combines them in one pass; the getters of Economy are then
 * compared with values worked out by hand.
 */
#include <gmock/gmock.h>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/ScavengeDatabase.h"

namespace {

TEST(ResourceStatisticsTest, ListAllResourcesAndTheirSources) {
  auto& settings = SettingsDatabase::Instance();
  // Two people bring 4 Coral in a minute, which makes 15 seconds for one, and 2 Pearl in a minute,
  // which makes 30.
  settings.SetSetting("NUM_PEOPLE_ASSUMED_FOR_CALCULATIONS", "2");
  settings.SetSetting("SECONDS_ASSUMED_NON_CRAFTABLE_RESOURCE", "12.5");
  HarvestDatabase::Instance().LoadFromData(
      "Action,Q1,Mins1,Q2,Mins2,SpringResource,SummerResource,AutumnResource,WinterResource,SpringTool,SummerTool,"
      "AutumnTool,WinterTool,Consumable,UnlocksAtXPLevel,ShowAtXPLevel\n"
      "DiveReef,2,1,4,1,Coral,Coral,Coral,,Mask,Mask,Mask,Mask,Bait,5,4\n"
      "DiveDeep,1,1,2,1,Coral,Pearl,Pearl,Pearl,,,,,,7,7\n"
      "Dream,,,,,Cloud,Cloud,Cloud,Cloud,,,,,,1,1\n",
      true);
  // The time of a product is the sum of its ingredients: a Necklace takes 2 * 15 + 30 = 60
  // seconds, not divided by the Amount of 5, and a Crown 3 * 60 + 12.5 = 192.5. Egg and Hen need
  // each other, so the calculation has to stop by itself and gives 0.
  CraftingDatabase::Instance().LoadFromData(
      "ID,ProductID,Amount,ResourceA,QtyA,ResourceB,QtyB,ReqBuilding,PreReqBuilding,PreReqBuildingLevel,"
      "UnlocksAtXPLevel,ShowAtXPLevel\n"
      "1,Necklace,5,Coral,2,Pearl,1,Jeweller,,,6,3\n"
      "2,Crown,1,Necklace,3,Gem,1,Jeweller,Tower,2,9,9\n"
      "3,Egg,1,Hen,2,,,Farm,,,8,8\n"
      "4,Hen,1,Egg,1,,,Farm,,,8,8\n",
      true);
  ScavengeDatabase::Instance().LoadFromData(
      "PrizeID,BuildingID,XPLevelMin,XPLevelMax,Weighting,Resource\n"
      "A,Wreck,3,9,1,Coral\n"
      "B,Wreck,3,9,1,Shell\n",
      true);
  ExperienceDatabase::Instance().LoadFromData(
      "Level,Threshold,Reward1,Qty1\n1,0,coins,5\n2,10,Gem,1\n3,20,,\n4,30,Gem,1\n", true);
  EconomyDatabase::Instance().LoadFromData("ID,Level,HarvestAction1\nReef,1,DiveReef\nDeep,1,DiveDeep\n", true);

  Economy& economy = Economy::Instance();
  economy.CalculateResourceStatistics();
  // The order matters to ElementsAre: harvested resources come before crafted ones, and the tool,
  // the consumable and the scavenged Shell come last. Cloud is left out; its action has no
  // quantities and no building offers it.
  EXPECT_THAT(economy.GetAllResourceIDs(), testing::ElementsAre("Coral", "Pearl", "Necklace", "Crown", "Gem", "Egg",
                                                                "Hen", "Mask", "Bait", "Shell"));
  const struct {
    const char* id;
    float seconds;  // of work for one unit
    int level, shownAt;
    const char *craftedAt, *harvestedAt, *foundAt;
  } cases[] = {
      {"Coral", 15, 5, 3, "", "Deep", "Wreck"},  // work from the first action, building from the last
      {"Pearl", 30, 7, 7, "", "Deep", ""},         {"Necklace", 60, 6, 3, "Jeweller", "", ""},
      {"Crown", 192.5f, 2, 9, "Jeweller", "", ""}, {"Gem", 12.5f, 2, 1, "", "", ""},
      {"Shell", 12.5f, 3, 3, "", "", "Wreck"},     {"Egg", 0, 8, 8, "Farm", "", ""},  // a circular recipe
  };
  for (const auto& resource : cases) {
    SCOPED_TRACE(resource.id);
    EXPECT_FLOAT_EQ(economy.GetTimeEstimateToCraftResource(resource.id), resource.seconds);
    EXPECT_EQ(economy.GetResourceIntroducedAtLevel(resource.id), resource.level);
    EXPECT_EQ(economy.GetResourceShowAtLevel(resource.id), resource.shownAt);
    const Economy::ResourceSource* source = economy.GetResourceSource(resource.id);
    // The pointer is read below, so a resource without a source has to end the test here.
    ASSERT_TRUE(source);
    EXPECT_EQ(source->m_CraftAtBuilding, resource.craftedAt);
    EXPECT_EQ(source->m_HarvestFromBuilding, resource.harvestedAt);
    EXPECT_EQ(source->m_ScavengeFromBuilding, resource.foundAt);
  }
  // Gem is a reward of levels 2 and 4, and the first of them is the level at which it is
  // introduced.
  EXPECT_THAT(economy.GetResourceSource("Gem")->m_LevelUpRewardAt, testing::ElementsAre(2, 4));
  EXPECT_EQ(economy.GetResourceSource("Cloud"), nullptr);
  EXPECT_EQ(economy.GetToolIntroducedAtShedLevel("Crown"), 2);
  // The recipe of the Necklace names no prerequisite building, which gives -1, while the Crown
  // asks for a Tower of level 2.
  EXPECT_EQ(economy.GetToolIntroducedAtShedLevel("Necklace"), -1);
}

}  // namespace
