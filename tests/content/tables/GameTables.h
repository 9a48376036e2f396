#pragma once
#include <gtest/gtest.h>
#include <set>
#include <string>
#include <vector>

#include "core/framework/data/CSVDatabase.h"
#include "economy/EconomyDatabase.h"

// Test fixture with the game's tables, loaded as at boot.
class GameTables : public testing::Test {
 protected:
  using Names = std::set<std::string>;

  GameTables();

  static std::vector<CSVDatabase::Row> GetRows(const std::string& table);
  // The non-empty cells of a column.
  static Names GetColumn(const std::string& table, const std::string& column);
  static Names GetPhraseTags();

  static Names GetBuildings();
  static std::vector<const EconomyLevelData*> GetLevels(const std::string& building);  // from level 1 upwards
  static Names GetResources();
  static int GetTopLevel();  // the highest level that a player can reach
};
