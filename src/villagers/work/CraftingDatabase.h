#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/shell/GameTable.h"

// One recipe: what it makes, from what, where, and how long it takes.
class CraftingData {
 public:
  explicit CraftingData(const CSVDatabase::CSVRow& row);
  // With the season's bonus, which counts from the first change of season on.
  int TimeInSeconds() const;

  struct Ingredient {
    std::string id;  // "": not used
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
  std::array<float, 4> m_SeasonalTimeBonus{};
};

// All recipes.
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
