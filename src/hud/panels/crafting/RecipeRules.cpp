/*
 * Answers yes-or-no questions about a recipe from the village's buildings, the player's level and
 * the player's resources. The functions keep no state, so each answer holds just for the moment of
 * the call.
 */
#include "hud/panels/crafting/RecipeRules.h"

#include "core/framework/config/GameCheats.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "economy/TechTree.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "world/Building.h"

bool hasBuildingAtLevel(const std::string& buildingId, int level) {
  const TechTree& tech = TechTree::Instance();
  return buildingId.empty() ||
         (tech.GetBuildingCount(buildingId) > 0 && tech.GetBuildingPeakLevel(buildingId) >= level);
}

bool makesOwnedTool(const CraftingData& recipe) {
  return SettingsDatabase::Instance().IsItemATool(recipe.m_ProductId) &&
         Economy::Instance().GetResourceAmount(recipe.m_ProductId) > 0;
}

bool RecipeShouldBeShown(const CraftingData& recipe) {
  return Economy::Instance().XpLevelTruncated() >= recipe.m_ShowAtXpLevel;
}

// An owned tool does not fail this test; that is left to makesOwnedTool. With a level 1 workshop,
// a recipe that needs level 2 is refused even if another workshop has reached level 3.
bool RecipeIsUnlocked(const CraftingData& recipe, const Building& workshop) {
  return hasBuildingAtLevel(recipe.m_PreReqBuilding, recipe.m_PreReqBuildingLevel) &&
         workshop.GetLevel() >= recipe.m_BuildingLevel &&
         Economy::Instance().XpLevelTruncated() >= recipe.m_UnlocksAtXpLevel;
}

bool RecipeIsAffordable(const CraftingData& recipe) {
  return GameCheats::CRAFTING_IS_FREE || Economy::Instance().HasResources(ResourceBundle(recipe));
}

bool PlayerHasTool(const CraftingData& recipe) {
  // One tool is enough however many items the recipe makes.
  return GameCheats::CRAFTING_IS_FREE || Economy::Instance().HasResources(ResourceBundle(recipe.m_ToolId, 1));
}
