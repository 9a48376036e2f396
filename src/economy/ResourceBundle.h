#pragma once
#include <functional>
#include <string>

#include "core/framework/OrderedMap.h"

class CraftingData;
class EconomyLevelData;
class Json;

// Every price and every prize of the game: coins, pearls (the premium currency), villagers and any number of resources.
//
// In a price, people are villagers that must be free for the job; paying does not take them. In a prize they are
// newcomers.
class ResourceBundle {
 public:
  using SpendResourcesDelegate = std::function<void()>;

  ResourceBundle() = default;
  ResourceBundle(const std::string& id, int amount) { SetResource(id, amount); }
  // The price of a building's level; with tiers, first levels cost what the next copy costs.
  ResourceBundle(const EconomyLevelData& levelData, bool applyTiers) { PopulateFromEconomy(levelData, applyTiers); }
  explicit ResourceBundle(const CraftingData& craftData) { PopulateFromCraftData(craftData); }

  void PopulateFromEconomy(const EconomyLevelData& levelData, bool applyTiers);
  void PopulateFromCraftData(const CraftingData& craftData);
  // Adds a resource that is not in the bundle yet. False, and nothing changes, when it is.
  bool SetResource(const std::string& id, int amount);

  // Fills a bought crate, worth about so many pearls, with what the player needs most.
  void GenerateItemsOfValue(int targetPremiumValue);

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
  std::string ToString() const;

  int m_Coins = 0, m_Premium = 0, m_People = 0;
  OrderedMap<int> m_Resources;  // in the order of saving, spending and awarding
};
