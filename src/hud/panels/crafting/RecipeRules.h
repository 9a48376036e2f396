#pragma once
#include <string>

class Building;
class CraftingData;

// What the crafting panel and its cards ask about a recipe.

// Whether the village has such a building and one of them has reached that level. An empty id always passes.
bool hasBuildingAtLevel(const std::string& buildingId, int level);
bool makesOwnedTool(const CraftingData& recipe);  // nobody needs a tool twice

bool RecipeShouldBeShown(const CraftingData& recipe);
// This asks for the level of `workshop` itself, whereas a card's lock asks for the best workshop of the village.
bool RecipeIsUnlocked(const CraftingData& recipe, const Building& workshop);
bool RecipeIsAffordable(const CraftingData& recipe);  // the ingredients and one free villager
bool PlayerHasTool(const CraftingData& recipe);
