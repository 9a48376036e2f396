/*
 * Loads the harvest actions and the crop pictures from their tables and answers questions about
 * them. An action lists amount, time and water by crew size, and resource and tool by season, so
 * its getters take a crew size or a season and choose the entry. The action database owns the
 * actions by id and keeps pointers to them by resource. Crop pictures are found by building type,
 * level and crop.
 */
#include "villagers/jobs/HarvestDatabase.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Seasons.h"
#include "quests/QuestManager.h"
#include "world/WeatherManager.h"

// ---- one action ----

HarvestAction::HarvestAction(const CSVDatabase::CSVRow& row) : m_SeasonalTimeBonus(row) {
  // Crew sizes must be listed without gaps: reading stops at the first size that is absent or has
  // a zero amount or time. If Q3 is 0, sizes 1 and 2 are kept and Q4 is never read. The three
  // lists grow together, so one index fits them all.
  for (int crew = 1;; crew++) {
    const std::string size = std::to_string(crew);
    if (!row.GetValue("Q" + size)) break;
    const float amount = row.GetNumber("Q" + size), seconds = row.GetNumber("Mins" + size) * 60;
    if (amount == 0 || seconds == 0) break;
    m_Amounts.push_back(amount);
    m_Time.push_back(seconds);
    m_WaterCost.push_back(row.GetInteger("WaterQ" + size));
  }
  for (size_t season = 0; season < kSeasonNames.size(); season++) {
    const std::string name = kSeasonNames[season];
    m_SeasonalResources[season] = row.GetString(name + "Resource");
    m_SeasonalTools[season] = row.GetString(name + "Tool");
  }
  m_ActionId = row.GetString("Action");
  m_StatGroup = row.GetString("StatGroup");
  m_ConsumableId = row.GetString("Consumable");
  m_ConsumableAmount = row.GetInteger("ConsumableAmount");
  m_ShowAtXpLevel = row.GetInteger("ShowAtXPLevel");
  m_UnlocksAtXpLevel = row.GetInteger("UnlocksAtXPLevel");
}

// The entry for a crew size. A size outside the list counts as the nearest listed one.
template <class T>
static T forCrew(const std::vector<T>& list, int numberOfPeople, T otherwise) {
  if (list.empty()) return otherwise;
  // With three entries a crew of 5 uses the third and a crew of 0 the first.
  return list[size_t(std::clamp(numberOfPeople, 1, int(list.size())) - 1)];
}

float HarvestAction::GetSecondsToComplete(int numberOfPeople) const {
  if (QuestManager::Instance().IsTutorialHarvestQuestActive()) {
    // During the tutorial quest fixed times replace the table and the seasonal bonus. A crew of 2
    // takes 25 seconds. Sizes outside 1 to 5 get the shortest time, so here a crew of 0 takes 10
    // seconds and does not count as a crew of 1.
    constexpr std::array tutorialSeconds{30.f, 25.f, 20.f, 15.f, 10.f};
    const bool isListed = numberOfPeople >= 1 && numberOfPeople <= int(tutorialSeconds.size());
    return isListed ? tutorialSeconds[size_t(numberOfPeople - 1)] : tutorialSeconds.back();
  }
  return m_SeasonalTimeBonus.Shorten(forCrew(m_Time, numberOfPeople, 0.f));
}

// An action without any listed crew size yields 1, though its time and water come out as 0.
float HarvestAction::GetAmountOnComplete(int numberOfPeople) const { return forCrew(m_Amounts, numberOfPeople, 1.f); }
int HarvestAction::GetWaterRequired(int numberOfPeople) const { return forCrew(m_WaterCost, numberOfPeople, 0); }

static const std::string& ofSeason(const std::array<std::string, 4>& list, WeatherManager::Season season) {
  // eUnknown stands for the current season. If the value is still out of range after that, the
  // result is an empty id.
  if (season == WeatherManager::eUnknown) season = WeatherManager::Instance().GetCurrentSeason();
  static const std::string none;
  return size_t(season) < list.size() ? list[size_t(season)] : none;
}

const std::string& HarvestAction::GetResourceId(WeatherManager::Season season) const {
  return ofSeason(m_SeasonalResources, season);
}
const std::string& HarvestAction::GetToolId(WeatherManager::Season season) const {
  return ofSeason(m_SeasonalTools, season);
}

// ---- all actions ----

void HarvestDatabase::ParseRow(const CSVRow& entry) {
  auto action = std::make_unique<HarvestAction>(entry);
  if (m_Actions.Has(action->ActionId())) {
    logError("Harvest action " + action->ActionId() + " is listed twice; only the first row is used.");
    return;
  }
  // The pointers are taken before the move below hands the action to its owner, which leaves
  // `action` empty.
  for (const std::string& resource : action->SeasonalResources()) m_ActionsByResource[resource].push_back(action.get());
  m_Actions[action->ActionId()] = std::move(action);
}

const HarvestAction* HarvestDatabase::GetAction(std::string_view id) const {
  const auto* found = m_Actions.Find(id);
  return found ? found->get() : nullptr;
}

const HarvestDatabase::Actions& HarvestDatabase::GetActionsByResource(std::string_view resourceId) const {
  static const Actions none;
  const Actions* found = m_ActionsByResource.Find(resourceId);
  return found ? *found : none;
}

// ---- crops ----

static std::string cropKey(std::string_view buildingType, int level, std::string_view crop) {
  // Joins the three parts with colons, for instance Farm:2:Wheat. The separators keep level and
  // names from running together.
  return std::string(buildingType) + ":" + std::to_string(level) + ":" + std::string(crop);
}

void CropAssetsDatabase::ParseRow(const CSVRow& entry) {
  CropAssetData data;
  data.m_BuildingType = entry.GetString("BuildingType");
  data.m_Level = entry.GetInteger("Level");
  data.m_Crop = entry.GetString("Crop");
  data.m_CropAssetStage1 = entry.GetString("CropAssetStage1");
  data.m_CropAssetStage2 = entry.GetString("CropAssetStage2");
  data.m_CropAssetStage3 = entry.GetString("CropAssetStage3");
  // A later row with the same key replaces the earlier one, unlike harvest actions, where the
  // first row stays.
  m_Data[cropKey(data.m_BuildingType, data.m_Level, data.m_Crop)] = std::move(data);
}

const CropAssetsDatabase::CropAssetData* CropAssetsDatabase::GetData(std::string_view buildingType, int level,
                                                                     std::string_view resourceId) const {
  // Falls back to lower levels, so the table needs a row only where the look changes. With rows
  // for levels 0 and 2, level 3 gets the row of 2 and level 1 that of 0. Null means that no row
  // exists at or below the level.
  for (; level >= 0; level--)
    if (auto found = m_Data.find(cropKey(buildingType, level, resourceId)); found != m_Data.end())
      return &found->second;
  return nullptr;
}
