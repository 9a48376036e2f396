/*
 * Turns rows of the recipe table into CraftingData objects and answers lookups by recipe, product
 * and building. The map by recipe id owns the objects, while the other two maps hold plain
 * pointers to them in row order. Those pointers stay valid only as long as the owning entry
 * exists.
 */
#include "villagers/jobs/CraftingDatabase.h"

#include "core/framework/debug/Debug.h"
#include "engine/base/Maths.h"

CraftingData::CraftingData(const CSVDatabase::CSVRow& row) : m_SeasonalTimeBonus(row) {
  m_Id = row.GetString("ID");
  m_ProductId = row.GetString("ProductID");
  m_RewardAmount = row.GetInteger("Amount");
  // The table gives minutes, fractions included: 1.5 becomes 90 seconds.
  m_TimeInSec = toInt(row.GetNumber("TimeInMins") * 60);
  for (size_t i = 0; i < m_Ingredients.size(); i++) {
    // The column letter follows the index, so index 2 reads ResourceC and QtyC.
    const char letter = char('A' + i);
    m_Ingredients[i] = {row.GetString(std::string("Resource") + letter), row.GetInteger(std::string("Qty") + letter)};
  }
  m_BuildingId = row.GetString("ReqBuilding");
  m_BuildingLevel = row.GetInteger("ReqBuildingLevel");
  m_PreReqBuilding = row.GetString("PreReqBuilding");
  m_PreReqBuildingLevel = row.GetInteger("PreReqBuildingLevel");
  m_ToolId = row.GetString("Tool");
  m_ShowAtXpLevel = row.GetInteger("ShowAtXPLevel");
  m_UnlocksAtXpLevel = row.GetInteger("UnlocksAtXPLevel");
}

int CraftingData::TimeInSeconds() const { return toInt(m_SeasonalTimeBonus.Shorten(float(m_TimeInSec))); }

void CraftingDatabase::ParseRow(const CSVRow& entry) {
  auto recipe = std::make_unique<CraftingData>(entry);
  // The first row with an id wins. Replacing it would leave dangling pointers in the product and
  // building lists.
  if (m_RecipeById.Has(recipe->m_Id)) {
    Kiv::Debug::LogError("Recipe ", recipe->m_Id, " is duplicated!");
    return;
  }
  m_CraftingRecipes[recipe->m_ProductId].push_back(recipe.get());
  m_BuildingRecipes[recipe->m_BuildingId].push_back(recipe.get());
  // Must come last, since the move empties `recipe`, which the lines above still read.
  m_RecipeById[recipe->m_Id] = std::move(recipe);
}

static const CraftingDatabase::Recipes& listOf(const OrderedMap<CraftingDatabase::Recipes>& map, std::string_view id) {
  // One shared empty list lets callers hold a reference even for an unknown id.
  static const CraftingDatabase::Recipes none;
  const auto* found = map.Find(id);
  return found ? *found : none;
}

const CraftingDatabase::Recipes& CraftingDatabase::GetProductRecipes(std::string_view itemId) const {
  return listOf(m_CraftingRecipes, itemId);
}
const CraftingDatabase::Recipes& CraftingDatabase::GetBuildingRecipes(std::string_view buildingId) const {
  return listOf(m_BuildingRecipes, buildingId);
}
const CraftingData* CraftingDatabase::GetRecipeById(std::string_view id) const {
  const auto* found = m_RecipeById.Find(id);
  return found ? found->get() : nullptr;
}
const CraftingData* CraftingDatabase::GetRecipeByProduct(std::string_view productId) const {
  const Recipes& recipes = GetProductRecipes(productId);
  return recipes.empty() ? nullptr : recipes.back();
}
