/*
 * Adds up shortages from two sources in one map: what active gather quests still ask for, and the
 * unpaid part of building and upgrade costs. Both pass through addNeed, which merges entries for
 * the same resource and drops amounts below 1.
 */
#include "economy/NeededResources.h"

#include <string>
#include <vector>

#include "core/framework/config/GameConfig.h"
#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/TechTree.h"
#include "hud/build/MenuLayerHUDBuildMenu.h"
#include "quests/QuestManager.h"
#include "quests/types/QuestTypeGather.h"

namespace {

void addNeed(OrderedMap<int>& needs, const std::string& id, int amount) {
  if (amount >= 1 && id != GameConfig::RESOURCE_ID_WATER && id != "Wood") needs[id] += amount;
}

void addOpenWishes(OrderedMap<int>& needs) {
  for (const auto& quest : QuestManager::Instance().GetActiveQuests())
    if (auto* gather = dynamic_cast<QuestTypeGather*>(quest.get()); gather && !gather->IsComplete())
      addNeed(needs, gather->Data().m_ItemNeeded, gather->GetQuantityRemaining());
}

void addMissingBuildingCosts(OrderedMap<int>& needs) {
  const std::vector<std::string> buildings = MenuLayerHUDBuildMenu::GetFilteredBuildingData("StoreCategory1", false);
  const TechTree& techs = TechTree::Instance();
  for (const std::string& id : buildings) {
    const auto state = techs.GetUpgradeAvailability(id);
    const bool canUpgrade = state == TechTree::UpgradePotential::eBuiltAndCanUpgrade;
    if (!canUpgrade && state != TechTree::UpgradePotential::eAvailableToBuild) continue;
    // Adding canUpgrade adds 1 for an upgrade. A building with peak level 2 is looked up at level
    // 3, while one not yet built uses its peak level unchanged.
    const auto* row = EconomyDatabase::Instance().GetEntry(id, techs.GetBuildingPeakLevel(id) + canUpgrade);
    if (!row) continue;
    // A cost of 15 with 10 in stock adds 5; with 20 in stock the difference is -5 and addNeed
    // ignores it.
    for (const auto& [resource, cost] : row->m_ResourceCosts)
      addNeed(needs, resource, cost - Economy::Instance().GetResourceAmount(resource));
  }
}

}  // namespace

OrderedMap<int> findNeededResources() {
  OrderedMap<int> needs;
  addOpenWishes(needs);
  addMissingBuildingCosts(needs);
  return needs;
}
