/*
 * Fills bundles from a building level, a recipe or a save. A building's price replaces the whole
 * content, while recipes and saves add resources through SetResource, which keeps the first amount
 * of a repeated id. A bundle that is reused for those therefore keeps its old resources.
 */
#include "economy/ResourceBundle.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "economy/EconomyDatabase.h"
#include "economy/TechTree.h"
#include "engine/files/Json.h"
#include "villagers/jobs/CraftingDatabase.h"

void ResourceBundle::PopulateFromEconomy(const EconomyLevelData& levelData, bool applyTiers) {
  const bool isFirstLevel = applyTiers && levelData.m_Level == 1;
  // Only level 1 has a price per copy, chosen by the number of buildings of this id so far; a
  // higher level uses its own row.
  const EconomyLevelData& row =
      isFirstLevel ? levelData.GetTierData(TechTree::Instance().GetBuildingCount(levelData.m_Id)) : levelData;
  m_Coins = row.BuildCostCoins();
  m_Premium = row.BuildCostPremium();
  m_People = row.m_BuildCostPeople;
  m_Resources = row.m_ResourceCosts;
}

void ResourceBundle::PopulateFromCraftData(const CraftingData& craftData) {
  m_Coins = m_Premium = 0;
  // A craft needs one free villager, whatever the recipe.
  m_People = 1;
  for (const CraftingData::Ingredient& ingredient : craftData.m_Ingredients)
    if (!ingredient.id.empty()) SetResource(ingredient.id, ingredient.quantity);
}

bool ResourceBundle::SetResource(const std::string& id, int amount) {
  if (m_Resources.Add(id, amount)) return true;
  Kiv::Debug::LogError("ResourceBundle holds ", id, " already");
  return false;
}

void ResourceBundle::Serialize(Json& object) const {
  // Two parallel lists: the entry at an index in one belongs to the same index in the other.
  Json ids = Json::Array(), counts = Json::Array();
  for (const auto& [id, amount] : m_Resources) {
    ids.Add(id);
    counts.Add(amount);
  }
  object.Set("bundleCoins", m_Coins);
  object.Set("bundlePrem", m_Premium);
  object.Set("bundlePpl", m_People);
  object.Set("bundleRes", std::move(ids));
  object.Set("bundleCounts", std::move(counts));
}

void ResourceBundle::DeSerialize(const Json& token) {
  m_Coins = token["bundleCoins"].AsInt(m_Coins);
  m_Premium = token["bundlePrem"].AsInt(m_Premium);
  m_People = token["bundlePpl"].AsInt(m_People);
  const Json &ids = token["bundleRes"], &counts = token["bundleCounts"];
  // Lists of unequal length are read up to the shorter: 3 ids and 2 counts give 2 resources.
  for (size_t i = 0; i < std::min(ids.Size(), counts.Size()); i++) SetResource(ids[i].AsText(), counts[i].AsInt());
}

std::string ResourceBundle::ToString() const {
  std::string text = "Bundle{\ncoins: " + std::to_string(m_Coins) + "\nprems: " + std::to_string(m_Premium) +
                     "\npeople: " + std::to_string(m_People) + "\n";
  for (const auto& [id, amount] : m_Resources) text += id + ": " + std::to_string(amount) + "\n";
  return text + "}\n";
}
