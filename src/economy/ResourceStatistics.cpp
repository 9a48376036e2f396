// No table lists all resources. After the tables were loaded, the economy determines which resources exist, how much
// work each unit takes, at which level they become available and where they come from.
#include <algorithm>

#include "economy/Economy.h"
#include "economy/EconomyDatabase.h"
#include "economy/ProgressionTables.h"
#include "economy/SettingsDatabase.h"
#include "engine/base/Log.h"
#include "villagers/fishing/BoatHouseDatabase.h"
#include "villagers/jobs/CraftingDatabase.h"
#include "villagers/jobs/HarvestDatabase.h"
#include "villagers/jobs/ScavengeDatabase.h"
#include "world/WeatherManager.h"

// Merges what one caller knows into the source entry of the resource and creates the entry if
// there is none. An empty building name or a level of 0 or less means "not known here" and leaves
// the field as it was, so callers pass "" and -1 for the rest.
void Economy::TagResourceSource(const std::string& resource, const std::string& craftAt, const std::string& harvestAt,
                                const std::string& scavenge, int levelUpReward) {
  ResourceSource& source = m_ResourceResourceSources[resource];
  if (!craftAt.empty()) source.m_CraftAtBuilding = craftAt;
  if (!harvestAt.empty()) source.m_HarvestFromBuilding = harvestAt;
  if (!scavenge.empty()) source.m_ScavengeFromBuilding = scavenge;
  auto& levels = source.m_LevelUpRewardAt;
  // Each level is kept once, even if a resource is tagged again with the same level.
  if (levelUpReward > 0 && std::find(levels.begin(), levels.end(), levelUpReward) == levels.end())
    levels.push_back(levelUpReward);
}

const Economy::ResourceSource* Economy::GetResourceSource(std::string_view resourceId) const {
  return m_ResourceResourceSources.Find(resourceId);
}

// Keeps the ids unique and in the order in which they were first seen. Empty ids are dropped here,
// so callers may pass the tool or consumable of an action without checking it.
void Economy::AddResourceId(const std::string& id) {
  if (!id.empty() && std::find(m_AllResourceIDs.begin(), m_AllResourceIDs.end(), id) == m_AllResourceIDs.end())
    m_AllResourceIDs.push_back(id);
}

void Economy::CalculateResourceStatistics() {
  m_AllResourceIDs.clear();
  m_ResourceTimeCosts.clear();
  m_ResourceIntroducedAtLevel.clear();
  // Harvesting goes first because try_emplace keeps the first value: a level found here is not
  // replaced by that of a scavenged find.
  FindHarvestedResources();
  FindCraftedResources();
  FindToolsAndConsumables();
  FindRewardedResources();

  // Fills only the gaps. A resource that is crafted but not harvested has no time yet and gets the
  // estimate here, while times from harvest actions stay.
  for (const std::string& id : m_AllResourceIDs) {
    if (!m_ResourceTimeCosts.contains(id)) m_ResourceTimeCosts[id] = GetTimeEstimateToCraftResource(id);
    if (!m_ResourceIntroducedAtLevel.contains(id)) m_ResourceIntroducedAtLevel[id] = GetResourceIntroducedAtLevel(id);
  }
}

// If several actions yield a resource, its work and level come from the first one, and its building from the last one
// that a building offers.
void Economy::FindHarvestedResources() {
  const int people = SettingsDatabase::Instance().GetIntSetting("NUM_PEOPLE_ASSUMED_FOR_CALCULATIONS");
  for (const auto& [id, action] : HarvestDatabase::Instance().GetAllActions()) {
    // Such an action is left out before its amount is used as a divisor below.
    if (action->GetCrewSizes() == 0) {
      logError("Economy.HarvestActions: " + id + " yields nothing.");
      continue;
    }
    // An action that takes 60 seconds and gives 4 units costs 15 seconds per unit.
    const float secondsPerUnit = action->GetSecondsToComplete(people) / action->GetAmountOnComplete(people);
    const std::string building = EconomyDatabase::Instance().FindBuildingWithCraftData(id);
    for (const std::string& resource : action->SeasonalResources()) {
      if (resource.empty()) continue;
      AddResourceId(resource);
      m_ResourceTimeCosts.try_emplace(resource, secondsPerUnit);
      m_ResourceIntroducedAtLevel.try_emplace(resource, action->UnlocksAtXpLevel());
      if (!building.empty()) TagResourceSource(resource, "", building, "", -1);
    }
  }
}

void Economy::FindCraftedResources() {
  for (const auto& [id, recipe] : CraftingDatabase::Instance().GetAllRecipes()) {
    // Only the product gets a source. Ingredients are just added to the list, and their time and
    // level come from another step or from the final estimates.
    TagResourceSource(recipe->m_ProductId, recipe->m_BuildingId, "", "", -1);
    AddResourceId(recipe->m_ProductId);
    for (const auto& ingredient : recipe->m_Ingredients) AddResourceId(ingredient.id);
  }
}

void Economy::FindToolsAndConsumables() {
  for (const auto& [id, action] : HarvestDatabase::Instance().GetAllActions()) {
    AddResourceId(action->GetToolId(WeatherManager::Instance().GetCurrentSeason()));
    AddResourceId(action->ConsumableId());
  }
}

void Economy::FindRewardedResources() {
  // The position of a reward is its level: resources of the third reward are tagged with level 3.
  // A reward without resources still moves the level on.
  int level = 1;
  for (const auto& reward : ExperienceDatabase::Instance().GetRewards()) {
    for (const auto& [id, amount] : reward->m_Resources) {
      TagResourceSource(id, "", "", "", level);
      AddResourceId(id);
    }
    level++;
  }
  for (const auto& [prize, find] : ScavengeDatabase::Instance().GetAllRewards()) {
    AddResourceId(find.m_Reward);
    TagResourceSource(find.m_Reward, "", "", find.m_BuildingId, -1);
    // Takes effect only if no harvest action has set a level for this resource.
    m_ResourceIntroducedAtLevel.try_emplace(find.m_Reward, find.m_MinXp);
  }
  for (const auto& voyage : BoatHouseDatabase::Instance().GetAllData())
    for (const auto& [id, amount] : voyage.m_Rewards.m_Resources) AddResourceId(id);
}
