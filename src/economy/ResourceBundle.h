#pragma once
#include <functional>
#include <string>

#include "core/framework/OrderedMap.h"

class CraftingData;
class EconomyLevelData;
class Json;

// A price or a reward: coins, pearls (the premium currency), villagers and any number of resources.
//
// In a price, m_People is the number of villagers that must be free for the job; paying does not remove them. In a
// reward it is the number of new villagers.
class ResourceBundle {
 public:
  using SpendResourcesDelegate = std::function<void()>;

  ResourceBundle() = default;
  ResourceBundle(const std::string& id, int amount) { SetResource(id, amount); }
  // The price of a level of a building. `applyTiers` selects the price of the next copy, which only affects level 1.
  ResourceBundle(const EconomyLevelData& levelData, bool applyTiers) { PopulateFromEconomy(levelData, applyTiers); }
  explicit ResourceBundle(const CraftingData& craftData) { PopulateFromCraftData(craftData); }

  void PopulateFromEconomy(const EconomyLevelData& levelData, bool applyTiers);
  void PopulateFromCraftData(const CraftingData& craftData);
  // Adds a resource. Returns false and changes nothing if the bundle contains it already.
  bool SetResource(const std::string& id, int amount);

  // Fills a bought crate with what the player needs most, worth about `targetPremiumValue` pearls.
  void GenerateItemsOfValue(int targetPremiumValue);

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);
  std::string ToString() const;

  int m_Coins = 0, m_Premium = 0, m_People = 0;
  OrderedMap<int> m_Resources;  // in the order of saving, spending and awarding
};
