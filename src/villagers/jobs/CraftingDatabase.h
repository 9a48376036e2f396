#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/shell/GameTable.h"
#include "villagers/jobs/SeasonalTimeBonus.h"

// A recipe: its product, ingredients, building and duration.
class CraftingData {
 public:
  explicit CraftingData(const CSVDatabase::CSVRow& row);
  int TimeInSeconds() const;  // the duration in the current season

  struct Ingredient {
    std::string id;  // "" for an unused slot
    int quantity = 0;
  };

  std::string m_Id, m_ProductId;
  int m_RewardAmount = 0, m_TimeInSec = 0;
  std::array<Ingredient, 4> m_Ingredients;  // A to D
  std::string m_BuildingId;
  int m_BuildingLevel = 0;
  std::string m_PreReqBuilding;
  int m_PreReqBuildingLevel = 0;
  std::string m_ToolId;
  int m_ShowAtXpLevel = 0, m_UnlocksAtXpLevel = 0;
  SeasonalTimeBonus m_SeasonalTimeBonus;
};

// The table of recipes.
class CraftingDatabase : public GameTable<CraftingDatabase> {
 public:
  static constexpr const char* kName = "Economy.Crafting";
  using Recipes = std::vector<const CraftingData*>;
  const Recipes& GetProductRecipes(std::string_view itemId) const;
  const Recipes& GetBuildingRecipes(std::string_view buildingId) const;
  const CraftingData* GetRecipeById(std::string_view id) const;
  const CraftingData* GetRecipeByProduct(std::string_view productId) const;  // the last one that makes it
  const OrderedMap<std::unique_ptr<CraftingData>>& GetAllRecipes() const { return m_RecipeById; }

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<Recipes> m_CraftingRecipes, m_BuildingRecipes;
  OrderedMap<std::unique_ptr<CraftingData>> m_RecipeById;
};
