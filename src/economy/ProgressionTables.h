#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/shell/GameTable.h"
#include "economy/ResourceBundle.h"

// Adds an entry of a table to a bundle. "coins", "premium" and "people" are recognised in any letter case; every other
// id is a resource.
void addToBundle(ResourceBundle& bundle, const std::string& id, int amount);
// Reads the pairs in the columns Name1, Amount1, Name2, Amount2 ... up to the first missing column.
ResourceBundle readBundle(const CSVDatabase::CSVRow& row, const std::string& idColumn, const std::string& amountColumn);

// The threshold, limits and reward of each player level. The first row is level 1.
class ExperienceDatabase : public GameTable<ExperienceDatabase> {
 public:
  static constexpr const char* kName = "Settings.XPTable";

  int GetXpThreshold(int level) const;  // -1 below level 1, the last row's past the end
  int GetMaxQuests(int level) const;
  std::shared_ptr<const ResourceBundle> GetReward(int level) const;  // empty for a level that the table lacks
  const std::vector<std::shared_ptr<const ResourceBundle>>& GetRewards() const { return m_Rewards; }
  int GetLevelCount() const { return int(m_XpLevelThreshold.size()); }
  int GetMaxLevelWithData() const { return GetLevelCount() - 1; }
  const CSVRow* GetRawXPData(int level) const;  // null for an empty table

 private:
  void ParseRow(const CSVRow& entry) override;
  std::vector<int> m_XpLevelThreshold, m_MaxQuests;
  std::vector<Row> m_RawData;
  std::vector<std::shared_ptr<const ResourceBundle>> m_Rewards;
};

// The experience for one unit of each resource, in percent of a level.
class ResourceXPDatabase : public GameTable<ResourceXPDatabase> {
 public:
  static constexpr const char* kName = "Economy.ResourceXP";
  float GetMapping(std::string_view resourceId) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<float> m_Mappings;
};

// The icons of resources that do not follow the naming convention.
class ResourceIconsDatabase : public GameTable<ResourceIconsDatabase> {
 public:
  static constexpr const char* kName = "Economy.ResourceIcons";
  const std::string* GetMapping(std::string_view resourceId) const;  // null if the convention applies

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<std::string> m_Mappings;
};
