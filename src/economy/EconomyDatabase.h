#pragma once
#include <array>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/shell/GameTable.h"
#include "economy/CalendarWindow.h"

class HarvestAction;
class SVGImage;

// The rules for one level of a building: price, build time, limits and requirements. Never changed after loading.
class EconomyLevelData {
 public:
  static constexpr int MAX_FIRE_LEVEL = 5;

  void ParseRow(const CSVDatabase::CSVRow& entry);
  void AddTierData(const EconomyLevelData& data);  // only the first row of each tier is used

  // The row with the price of the next copy for a player who owns `numAlreadyOwned`.
  const EconomyLevelData& GetTierData(int numAlreadyOwned) const;
  // The price including the surcharge for copies already owned.
  int BuildCostCoins() const;
  int BuildCostPremium() const;

  // Some buildings can only be bought on certain days of the year.
  bool IsDateRestricted() const {
    return m_PurchaseDateRestriction.IsSet() && !m_PurchaseDateRestriction.IsOpenToday();
  }
  int GetDateRestrictionDaysLeft() const { return m_PurchaseDateRestriction.GetDaysLeft(); }

  int GetBuildTime() const { return m_BuildTimeSeconds; }
  std::string GetLocalisedDescription() const;
  void LoadBuildingRender(SVGImage& image) const;

  std::map<int, const EconomyLevelData*> m_Tiers;
  std::string m_Id, m_Name, m_CraftingBuildingType;
  int m_Level = 1, m_Tier = -1;
  int m_StorageSpace = 0;
  float m_XP = 0;  // reward, in percent of the experience between the level that unlocks it and the next one
  int m_CraftingSlots = 0;
  int m_BuildTimeSeconds = 0;
  int m_BuildCostCoins = 0, m_BuildCostPeople = 0, m_BuildCostPremium = 0;
  float m_BuildCostIncreaseMultiplier = 0;
  std::array<int, MAX_FIRE_LEVEL + 1> m_FireLevelCap{};
  int m_HardCap = -1;
  int m_ShowAtLevel = 0, m_PreReqLevel = 0;
  std::string m_PreReqTool, m_PreReqBuilding;
  int m_PreReqBuildingLevel = 1;
  bool m_CanBePlacedByPlayer = false;
  float m_HP = 0, m_DailyDamageHP = 0, m_RepairTimeSeconds = 0;
  int m_RemovableAt = -1;
  std::string m_RemovalTool, m_RemovalToolReplacement;
  int m_RemovalTimeSecs = 0;
  int m_PopCap = 0;
  int m_UpgradeBonusAmount = 0;
  std::string m_UpgradeBounsImage;
  OrderedMap<int> m_ResourceCosts;
  std::vector<const HarvestAction*> m_HarvestActions;
  int m_RemovalRewardPremium = 0, m_RemovalRewardCoins = 0;
  CalendarWindow m_PurchaseDateRestriction;  // if not set, it can always be bought
  bool m_ShouldAutoUpgrade = false;
};

// All levels of one building.
class EconomyItem {
 public:
  void AddLevelData(std::unique_ptr<EconomyLevelData> data);
  bool HasLevelData(int level) const { return m_Rows.contains(level); }
  const EconomyLevelData* GetLevelData(int level) const;

 private:
  std::map<int, EconomyLevelData*> m_Rows;
  std::vector<std::unique_ptr<EconomyLevelData>> m_owned;  // level rows and tier rows
};

// The building rules: one row for each level of each building.
class EconomyDatabase : public GameTable<EconomyDatabase> {
 public:
  static constexpr const char* kName = "Economy.Economy";

  // Null if the building or the level does not exist. Levels below 1 return the first.
  const EconomyLevelData* GetEntry(std::string_view objectId, int level) const;
  // The first building with this harvest action, or "".
  std::string FindBuildingWithCraftData(std::string_view craftId) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<EconomyItem> m_EconomyData;
};
