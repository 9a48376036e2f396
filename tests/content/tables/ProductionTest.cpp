// Checks that everything that buildings, harvests and recipes need is available in time, in every season.
#include <algorithm>
#include <map>

#include "content/tables/GameTables.h"
#include "core/framework/config/GameConfig.h"
#include "economy/ObjectDatabase.h"
#include "economy/SettingsDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/ScavengeDatabase.h"
#include "world/WeatherManager.h"

namespace {

constexpr int kNever = 999;

class Production : public GameTables {
 protected:
  // The player level from which each resource can be obtained in a season, including all that is needed to make it.
  class Availability {
   public:
    explicit Availability(WeatherManager::Season season) : m_season(season) {
      for (const auto& [resource, amount] : SettingsDatabase::Instance().GetStartingBundle()->m_Resources)
        Improve(resource, 1);
      for (const auto& [id, find] : ScavengeDatabase::Instance().GetAllRewards()) Improve(find.m_Reward, find.m_MinXp);
      do {
        m_hasImproved = false;
        for (const std::string& building : GetBuildings())
          for (const EconomyLevelData* level : GetLevels(building)) AddHarvests(*level);
        for (const auto& [id, recipe] : CraftingDatabase::Instance().GetAllRecipes()) AddRecipe(*recipe);
      } while (m_hasImproved);
    }
    int GetLevel(const std::string& resource) const {
      const auto found = m_levels.find(resource);
      return resource.empty() ? 1 : found == m_levels.end() ? kNever : found->second;
    }

   private:
    void Improve(const std::string& resource, int level) {
      if (resource.empty() || level >= GetLevel(resource)) return;
      m_levels[resource] = level;
      m_hasImproved = true;
    }
    void AddHarvests(const EconomyLevelData& building) {
      int built = building.m_CanBePlacedByPlayer ? building.m_PreReqLevel : 1;
      for (const auto& [resource, amount] : building.m_ResourceCosts) built = std::max(built, GetLevel(resource));
      for (const HarvestAction* action : building.m_HarvestActions) {
        const char* water = action->GetWaterRequired(1) > 0 ? GameConfig::RESOURCE_ID_WATER : "";
        Improve(action->GetResourceId(m_season),
                std::max({built, action->UnlocksAtXpLevel(), GetLevel(action->GetToolId(m_season)),
                          GetLevel(action->ConsumableId()), GetLevel(water)}));
      }
    }
    void AddRecipe(const CraftingData& recipe) {
      const auto* workshop = EconomyDatabase::Instance().GetEntry(recipe.m_BuildingId, recipe.m_BuildingLevel);
      if (!workshop) return;
      int level = std::max({recipe.m_UnlocksAtXpLevel, workshop->m_PreReqLevel, GetLevel(recipe.m_ToolId)});
      for (const auto& ingredient : recipe.m_Ingredients) level = std::max(level, GetLevel(ingredient.id));
      Improve(recipe.m_ProductId, level);
    }

    WeatherManager::Season m_season;
    std::map<std::string, int> m_levels;
    bool m_hasImproved = false;
  };

  // In the season in which it comes last.
  int GetLevelInAnySeason(const std::string& resource) const {
    int latest = 1;
    for (const Availability& season : m_seasons) latest = std::max(latest, season.GetLevel(resource));
    return latest;
  }

  const std::vector<Availability> m_seasons{
      Availability(WeatherManager::eSpring), Availability(WeatherManager::eSummer),
      Availability(WeatherManager::eAutumn), Availability(WeatherManager::eWinter)};
};

TEST_F(Production, EveryResourceCanBeObtainedInEverySeason) {
  for (const std::string& resource : GetResources())
    EXPECT_LE(GetLevelInAnySeason(resource), GetTopLevel()) << resource;
}

TEST_F(Production, BuildingsCostOnlyWhatIsAvailableByThen) {
  constexpr int kMostBuilders = 5;
  for (const std::string& building : GetBuildings()) {
    int previousLevel = 0;
    for (const EconomyLevelData* row : GetLevels(building)) {
      if (!row->m_CanBePlacedByPlayer) continue;
      SCOPED_TRACE(building + " " + std::to_string(row->m_Level));
      const int opens = row->m_PreReqLevel;
      EXPECT_GE(opens, std::max(previousLevel, 1)) << "opens before the level below it";
      EXPECT_LE(opens, GetTopLevel());
      EXPECT_LE(row->m_ShowAtLevel, opens);
      EXPECT_LE(row->m_BuildCostPeople, kMostBuilders);
      for (const auto& [resource, amount] : row->m_ResourceCosts)
        EXPECT_LE(GetLevelInAnySeason(resource), opens) << resource;
      EXPECT_LE(GetLevelInAnySeason(row->m_PreReqTool), opens);
      EXPECT_TRUE(row->m_BuildCostPremium == 0 || row->m_ResourceCosts.IsEmpty()) << "pearls replace resources";
      if (row->m_Level > 1) {
        EXPECT_EQ(GetLevels(building)[0]->m_HardCap, 1) << "only single buildings are improved";
        EXPECT_EQ(row->m_BuildCostPremium, 0);
      }
      if (!row->m_PreReqBuilding.empty()) {
        const auto* needed = EconomyDatabase::Instance().GetEntry(row->m_PreReqBuilding, row->m_PreReqBuildingLevel);
        EXPECT_TRUE(needed && needed->m_PreReqLevel <= opens) << row->m_PreReqBuilding;
      }
      previousLevel = opens;
    }
  }
  EXPECT_EQ(GetLevels("Shelter1").back()->m_PopCap, GameConfig::POPULATION_CAP);
}

TEST_F(Production, LargerCrewsHarvestMore) {
  for (const auto& [id, action] : HarvestDatabase::Instance().GetAllActions()) {
    SCOPED_TRACE(id);
    EXPECT_NE(EconomyDatabase::Instance().FindBuildingWithCraftData(id), "") << "belongs to no building";
    EXPECT_TRUE(action->ConsumableAmount() == 0 || action->GetWaterRequired(1) == 0) << "takes both feed and water";
    for (int crew = 1; crew <= action->GetCrewSizes(); crew++) {
      EXPECT_GT(action->GetSecondsToComplete(crew), 0);
      EXPECT_GE(action->GetAmountOnComplete(crew), crew == 1 ? 1 : action->GetAmountOnComplete(crew - 1));
    }
  }
}

// Only a water source makes the villagers who work there carry buckets.
TEST_F(Production, EveryBuildingThatGivesWaterIsAWaterSource) {
  for (const std::string& building : GetBuildings())
    for (const EconomyLevelData* level : GetLevels(building))
      for (const HarvestAction* action : level->m_HarvestActions) {
        if (action->GetResourceId(WeatherManager::eSummer) != GameConfig::RESOURCE_ID_WATER) continue;
        const std::string type = ObjectDatabase::Instance().GetBuildingData(building)["BuildingType"].AsText();
        EXPECT_EQ(type, "Prefabs/Buildings/WaterSource") << building;
      }
}

TEST_F(Production, RecipesNeedOnlyWhatIsAvailableByThen) {
  for (const auto& [id, recipe] : CraftingDatabase::Instance().GetAllRecipes()) {
    SCOPED_TRACE(id);
    const int opens = recipe->m_UnlocksAtXpLevel;
    const auto* workshop = EconomyDatabase::Instance().GetEntry(recipe->m_BuildingId, recipe->m_BuildingLevel);
    EXPECT_TRUE(workshop && workshop->m_PreReqLevel <= opens) << recipe->m_BuildingId;
    EXPECT_GE(recipe->m_RewardAmount, 1);
    EXPECT_GT(recipe->m_TimeInSec, 0);
    EXPECT_NE(recipe->m_Ingredients[0].id, "");
    for (const auto& ingredient : recipe->m_Ingredients)
      EXPECT_LE(GetLevelInAnySeason(ingredient.id), opens) << ingredient.id;
    EXPECT_LE(GetLevelInAnySeason(recipe->m_ToolId), opens) << recipe->m_ToolId;
    if (!recipe->m_PreReqBuilding.empty()) {
      EXPECT_NE(EconomyDatabase::Instance().GetEntry(recipe->m_PreReqBuilding, recipe->m_PreReqBuildingLevel), nullptr);
    }

    // The last recipe of a product decides its price in pearls, so it must be the quickest one by piece.
    const CraftingData& priced = *CraftingDatabase::Instance().GetRecipeByProduct(recipe->m_ProductId);
    EXPECT_GE(recipe->m_TimeInSec * priced.m_RewardAmount, priced.m_TimeInSec * recipe->m_RewardAmount);
    EXPECT_TRUE(&priced == recipe.get() || !SettingsDatabase::Instance().IsItemATool(recipe->m_ProductId))
        << "a tool has only one recipe";
  }
}

TEST_F(Production, EveryFindHoldsSomethingAtEveryLevel) {
  for (int level = 1; level <= GetTopLevel(); level++)
    for (const std::string& find : GetColumn("Economy.Scavengables", "BuildingID"))
      EXPECT_NE(ScavengeDatabase::Instance().GetRandomRewardForLevel(find, level), nullptr) << find << " at " << level;
}

}  // namespace
