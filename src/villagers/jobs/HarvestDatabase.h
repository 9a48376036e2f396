#pragma once
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "core/shell/GameTable.h"
#include "villagers/jobs/SeasonalTimeBonus.h"
#include "world/Season.h"

// What villagers can harvest at a building: the resource and the tool for each season, and the yield, the duration and
// the cost for each crew size.
class HarvestAction {
 public:
  explicit HarvestAction(const CSVDatabase::CSVRow& row);

  const std::string& ActionId() const { return m_ActionId; }
  const std::string& StatGroup() const { return m_StatGroup; }
  const std::string& ConsumableId() const { return m_ConsumableId; }
  int ConsumableAmount() const { return m_ConsumableAmount; }
  int ShowAtXpLevel() const { return m_ShowAtXpLevel; }
  int UnlocksAtXpLevel() const { return m_UnlocksAtXpLevel; }
  const std::array<std::string, 4>& SeasonalResources() const { return m_SeasonalResources; }
  int GetCrewSizes() const { return int(m_Time.size()); }

  // Crews outside the listed sizes count as the nearest one.
  float GetSecondsToComplete(int numberOfPeople) const;
  float GetAmountOnComplete(int numberOfPeople) const;
  int GetWaterRequired(int numberOfPeople) const;

  // eUnknown stands for the current season.
  bool IsAvailableInSeason(Season season) const { return !GetResourceId(season).empty(); }
  const std::string& GetResourceId(Season season) const;
  const std::string& GetToolId(Season season) const;

 private:
  std::string m_ActionId, m_StatGroup, m_ConsumableId;
  int m_ConsumableAmount = 0;
  std::vector<float> m_Amounts, m_Time;  // for 1, 2, 3 ... people; the time is in seconds
  std::vector<int> m_WaterCost;
  std::array<std::string, 4> m_SeasonalResources, m_SeasonalTools;
  SeasonalTimeBonus m_SeasonalTimeBonus;
  int m_ShowAtXpLevel = 0, m_UnlocksAtXpLevel = 0;
};

// The table of harvest actions.
class HarvestDatabase : public GameTable<HarvestDatabase> {
 public:
  static constexpr const char* kName = "Economy.HarvestActions";
  using Actions = std::vector<const HarvestAction*>;
  const HarvestAction* GetAction(std::string_view id) const;  // null for an unknown id
  const OrderedMap<std::unique_ptr<HarvestAction>>& GetAllActions() const { return m_Actions; }
  // An action is listed once for each season in which it yields the resource.
  const Actions& GetActionsByResource(std::string_view resourceId) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<std::unique_ptr<HarvestAction>> m_Actions;
  OrderedMap<Actions> m_ActionsByResource;
};

// The models of growing crops.
class CropAssetsDatabase : public GameTable<CropAssetsDatabase> {
 public:
  static constexpr const char* kName = "Settings.CropAssets";
  struct CropAssetData {
    std::string m_BuildingType;
    int m_Level = 0;
    std::string m_Crop;
    std::string m_CropAssetStage1, m_CropAssetStage2, m_CropAssetStage3;
  };
  // The row for this level or else for the nearest lower one; null without any.
  const CropAssetData* GetData(std::string_view buildingType, int level, std::string_view resourceId) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::unordered_map<std::string, CropAssetData> m_Data;
};
