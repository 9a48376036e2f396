// The tables of harvest actions, crop models, recipes and expeditions.
#include "DataFolder.h"
#include "engine/files/Json.h"
#include "villagers/fishing/BoatHouseDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "world/WeatherManager.h"

namespace {

// Each test writes a small table of its own and loads it, so the expected numbers can be worked
// out from the rows in the test itself.
class WorkTablesTest : public DataFolderTest {
 protected:
  void Write(const std::string& table, const std::string& text) {
    DataFolderTest::Write("Database/" + table + ".csv", text);
  }
  // `changes` is the number of season changes so far.
  static void Enter(void (WeatherManager::*season)(), int changes) {
    // The number of changes is loaded before the season is set, so the season named by the caller
    // is the one in force. The number matters because the tables give no seasonal bonus while it
    // is 0.
    WeatherManager::Instance().DeSerialize(Json::Object().Set("SeasonChanges", changes));
    (WeatherManager::Instance().*season)();
  }
};

TEST_F(WorkTablesTest, HarvestsDependOnCrewAndSeason) {
  // Dig has three quantities but only two times, so it has two crew sizes. Its second row must be
  // ignored: neither its 99 nor its Gold may show up below.
  Write("Economy.HarvestActions",
        "Action,Q1,Q2,Q3,Mins1,Mins2,Mins3,WaterQ2,SpringResource,SummerResource,AutumnResource,SummerTool,"
        "SummerTimeBonusPercent\n"
        "Dig,2,5,9,2,1.5,,3,Clay,Clay,Stone,Spade,25\n"
        "Look,,5,,,,,,,,,,\n"
        "Dig,99,,,99,,,,Gold,,,,\n");
  HarvestDatabase table;
  table.LoadDatabase();
  const HarvestAction& dig = *table.GetAction("Dig");
  EXPECT_EQ(dig.GetCrewSizes(), 2) << "a size without a time ends the list";

  Enter(&WeatherManager::SetSeasonSummer, 0);
  // A crew of 0 counts as one villager, and a crew of 7 as the largest size, 2, which takes 1.5
  // minutes = 90 seconds and needs 3 water.
  const struct {
    int crew;
    float seconds, amount;
    int water;
  } cases[] = {{0, 120, 2, 0}, {1, 120, 2, 0}, {2, 90, 5, 3}, {7, 90, 5, 3}};
  for (const auto& c : cases) {
    EXPECT_EQ(dig.GetSecondsToComplete(c.crew), c.seconds) << c.crew;
    EXPECT_EQ(dig.GetAmountOnComplete(c.crew), c.amount) << c.crew;
    EXPECT_EQ(dig.GetWaterRequired(c.crew), c.water) << c.crew;
  }
  // After the first season change the 25 percent count: 120 * 0.75 = 90 seconds. With eUnknown the
  // current season is used.
  Enter(&WeatherManager::SetSeasonSummer, 1);
  EXPECT_EQ(dig.GetSecondsToComplete(1), 90) << "the summer bonus applies";
  EXPECT_EQ(dig.GetToolId(WeatherManager::eUnknown), "Spade");
  // The table has no winter columns, so winter brings neither a bonus nor a resource, and the
  // action is unavailable.
  Enter(&WeatherManager::SetSeasonWinter, 1);
  EXPECT_EQ(dig.GetSecondsToComplete(1), 120);
  EXPECT_FALSE(dig.IsAvailableInSeason(WeatherManager::eUnknown));

  // The 5 in Q2 does not count, because Look has no times and so no crew size.
  EXPECT_EQ(table.GetAction("Look")->GetAmountOnComplete(3), 1) << "the default yield is 1";
  EXPECT_EQ(table.GetActionsByResource("Clay").size(), 2u) << "once for each season";
  EXPECT_TRUE(table.GetActionsByResource("Gold").empty());
  EXPECT_EQ(table.GetAction("Fly"), nullptr);
}

TEST_F(WorkTablesTest, CropModelsAlsoServeHigherLevels) {
  Write("Settings.CropAssets",
        "BuildingType,Level,Crop,CropAssetStage1\nField,1,Corn,Sprout\nField,2,Corn,Stalk\nField,2,Cotton,Tuft\n");
  CropAssetsDatabase table;
  table.LoadDatabase();
  EXPECT_EQ(table.GetData("Field", 1, "Corn")->m_CropAssetStage1, "Sprout");
  // Level 3 has no row, so the nearest lower one, level 2, serves it. Nothing is found below a
  // crop's first level, as for Cotton at level 1.
  EXPECT_EQ(table.GetData("Field", 3, "Corn")->m_CropAssetStage1, "Stalk");
  EXPECT_EQ(table.GetData("Field", 1, "Cotton"), nullptr);
  EXPECT_EQ(table.GetData("Field", -1, "Corn"), nullptr);
}

TEST_F(WorkTablesTest, RecipesAreFasterInTheirSeason) {
  Write(
      "Economy.Crafting",
      "ID,ProductID,TimeInMins,ReqBuilding,WinterTimeBonusPercent\nStew,Soup,1.5,Kitchen,20\nBroth,Soup,1,Kitchen,5\n");
  CraftingDatabase table;
  table.LoadDatabase();
  Enter(&WeatherManager::SetSeasonWinter, 0);
  EXPECT_EQ(table.GetRecipeById("Stew")->TimeInSeconds(), 90);
  Enter(&WeatherManager::SetSeasonWinter, 1);
  // 90 seconds less 20 percent are 72, and 60 less 5 percent are 57.
  EXPECT_EQ(table.GetRecipeById("Stew")->TimeInSeconds(), 72);
  EXPECT_EQ(table.GetRecipeById("Broth")->TimeInSeconds(), 57);
  // Both recipes make Soup. Broth is expected, which is the faster one and also the later row.
  EXPECT_EQ(table.GetRecipeByProduct("Soup")->m_Id, "Broth");
  EXPECT_EQ(table.GetBuildingRecipes("Kitchen").size(), 2u);
}

TEST_F(WorkTablesTest, ExpeditionsAreOfferedInOrderAndThenAtRandom) {
  Write("Settings.BoatHouse",
        "ID,Resource1,ResQty1,Resource2,ResQty2,Resource3,ResQty3,Product1,ProdQty1\n"
        "1,Wood,5,Coins,20,coins,3,premium,2\n2,,,Rope,1,,,Hat,1\n3,,,,,,,Hat,2\n");
  BoatHouseDatabase table;
  EXPECT_EQ(table.GetNextExpedition({}), nullptr);
  table.LoadDatabase();
  const auto& first = *table.GetNextExpedition({});
  // Both spellings of coins are added up, 20 + 3, and stay out of the resources.
  EXPECT_EQ(first.m_Costs.m_Coins, 23);
  EXPECT_EQ(first.m_Costs.m_Resources, (OrderedMap<int>{{"Wood", 5}}));
  EXPECT_EQ(first.m_Rewards.m_Premium, 2);
  // The list holds the expeditions already made, in any order. Once it holds all three, one of
  // them is offered again.
  EXPECT_EQ(table.GetNextExpedition({3, 1})->m_ID, 2);
  EXPECT_NE(table.GetNextExpedition({3, 1, 2}), nullptr);
  EXPECT_EQ(table.GetExpeditionData(2)->m_Costs.m_Resources.Get("Rope"), 1);
  EXPECT_EQ(table.GetExpeditionData(9), nullptr);
}

}  // namespace
