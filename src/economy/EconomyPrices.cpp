// The value of time and resources in pearls, and the level at which each resource becomes available.
#include <algorithm>
#include <cmath>
#include <limits>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SaleRefund.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Log.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/ScavengeDatabase.h"

// Any started unit counts as a whole one: a rate of 0.01 and an amount of 250 give 2.5, which
// becomes 3. An amount of 0 stays 0.
static int roundedUp(const char* rate, float amount) {
  return toInt(std::ceil(SettingsDatabase::Instance().GetFloatSetting(rate) * amount));
}

// The setting works as a plain factor, so 0.5 on a price of 101 refunds 51. The price includes the
// surcharge for the copies owned at the moment of the call, so calling before or after the
// building count changes can give different refunds. Null gives 0.
int getSaleRefund(const EconomyLevelData* level) {
  return level ? roundedUp("SELL_BUILDING_REFUND_PERCENTAGE", float(level->BuildCostCoins())) : 0;
}

int Economy::CoinsToPremium(int coins) const { return roundedUp("COIN_TO_PREMIUM", float(coins)); }
// Costs at least one pearl, even for zero or negative seconds, whereas CoinsToPremium(0) is 0.
int Economy::ConvertTimeToPremium(int seconds) const {
  return std::max(1, roundedUp("SECOND_TO_PREMIUM", float(seconds)));
}
int Economy::ConvertTimeToXP(int seconds) const { return std::max(1, roundedUp("SECOND_TO_XP", float(seconds))); }

float Economy::GetTimeEstimateToCraftResource(const std::string& resourceId) const {
  std::vector<std::string> path;
  return EstimateWork(resourceId, path);
}

// Seconds of work for one unit. `path` holds the resources that are being estimated, which detects circular recipes.
float Economy::EstimateWork(const std::string& resourceId, std::vector<std::string>& path) const {
  // A listed time wins over any recipe and ends the recursion there, so this test has to come
  // before the recipe lookup and the circle check.
  if (const auto known = m_ResourceTimeCosts.find(resourceId); known != m_ResourceTimeCosts.end()) return known->second;
  const CraftingData* recipe = CraftingDatabase::Instance().GetRecipeByProduct(resourceId);
  if (!recipe) return SettingsDatabase::Instance().GetFloatSetting("SECONDS_ASSUMED_NON_CRAFTABLE_RESOURCE");
  if (std::find(path.begin(), path.end(), resourceId) != path.end()) {
    logError("Economy.Crafting: " + resourceId + " is made from itself.");
    // The repeated resource adds nothing, while the other ingredients still count, so the estimate
    // stays finite.
    return 0;
  }
  path.push_back(resourceId);
  float seconds = 0;
  // Two units of an ingredient worth 30 seconds and one worth 100 give 2 * 30 + 100 = 160 seconds.
  for (const auto& ingredient : recipe->m_Ingredients)
    if (!ingredient.id.empty()) seconds += EstimateWork(ingredient.id, path) * float(ingredient.quantity);
  // Only the current chain stays on the path. Without this, an ingredient shared by two branches
  // of a recipe would be taken for a circle.
  path.pop_back();
  return seconds;
}

int Economy::GetPremiumCostForResource(const std::string& resourceId, int amount) const {
  // Needed because ConvertTimeToPremium would charge one pearl even for nothing.
  if (amount < 1) return 0;
  // The amount is multiplied in before rounding, so small units are not each rounded up to a
  // pearl. At a rate of 0.01, five units of 30 seconds are 150 seconds and cost 2 pearls, not 5.
  return ConvertTimeToPremium(toInt(std::ceil(float(amount) * GetTimeEstimateToCraftResource(resourceId))));
}

int Economy::GetResourceIntroducedAtLevel(const std::string& resourceId) const {
  if (const auto known = m_ResourceIntroducedAtLevel.find(resourceId); known != m_ResourceIntroducedAtLevel.end())
    return known->second;
  if (SettingsDatabase::Instance().GetStartingBundle()->m_Resources.Has(resourceId)) return 1;

  constexpr int never = std::numeric_limits<int>::max();
  int level = never;
  for (const CraftingData* recipe : CraftingDatabase::Instance().GetProductRecipes(resourceId)) {
    level = std::min(level, recipe->m_UnlocksAtXpLevel);
    if (!recipe->m_PreReqBuilding.empty()) level = std::min(level, recipe->m_PreReqBuildingLevel);
  }
  // The position in the reward list is the level, counting from 1. Levels only rise, so the first
  // hit is the lowest, and the loop stops once it cannot beat the level found so far: with a
  // recipe at level 7 and the resource in the fourth reward, the result is 4.
  int rewardLevel = 1;
  for (const auto& reward : ExperienceDatabase::Instance().GetRewards()) {
    if (rewardLevel >= level) break;
    if (reward->m_Resources.Has(resourceId)) level = rewardLevel;
    rewardLevel++;
  }
  return level == never ? -1 : level;
}

// The lowest level among recipes, harvest actions and scavenging finds. A resource with none of
// these is shown from level 1, unlike GetResourceIntroducedAtLevel, which answers -1.
int Economy::GetResourceShowAtLevel(const std::string& resourceId) const {
  constexpr int never = std::numeric_limits<int>::max();
  int level = never;
  for (const CraftingData* recipe : CraftingDatabase::Instance().GetProductRecipes(resourceId))
    level = std::min(level, recipe->m_ShowAtXpLevel);
  for (const HarvestAction* action : HarvestDatabase::Instance().GetActionsByResource(resourceId))
    level = std::min(level, action->ShowAtXpLevel());
  for (const auto& [id, find] : ScavengeDatabase::Instance().GetAllRewards())
    if (find.m_Reward == resourceId) level = std::min(level, find.m_MinXp);
  return level == never ? 1 : level;
}

// The first recipe that names a required building decides, without comparing the later ones. The
// result is -1 if no recipe names one.
int Economy::GetToolIntroducedAtShedLevel(const std::string& toolId) const {
  for (const CraftingData* recipe : CraftingDatabase::Instance().GetProductRecipes(toolId))
    if (!recipe->m_PreReqBuilding.empty()) return recipe->m_PreReqBuildingLevel;
  return -1;
}
