#pragma once
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "core/shell/GameTable.h"
#include "economy/ResourceBundle.h"

// Adds one thing that a table names to a bundle: "coins", "premium" and "people" in any letter case, else a resource.
void addToBundle(ResourceBundle& bundle, const std::string& id, int amount);
// All pairs of a row, in columns Name1, Amount1, Name2 ... up to the first number without a column.
ResourceBundle readBundle(const CSVDatabase::CSVRow& row, const std::string& idColumn, const std::string& amountColumn);

// What each level of the player needs, allows and gives. Levels count from 1 in the order of the
// rows.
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

// What one unit of a resource is worth, in percent of a level.
class ResourceXPDatabase : public GameTable<ResourceXPDatabase> {
 public:
  static constexpr const char* kName = "Economy.ResourceXP";
  float GetMapping(std::string_view resourceId) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<float> m_Mappings;
};

// Icons whose names do not follow the naming convention.
class ResourceIconsDatabase : public GameTable<ResourceIconsDatabase> {
 public:
  static constexpr const char* kName = "Economy.ResourceIcons";
  const std::string* GetMapping(std::string_view resourceId) const;  // null when the convention applies

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<std::string> m_Mappings;
};
