#include "content/tables/GameTables.h"

#include "BuildPaths.h"
#include "content/ContentFiles.h"
#include "core/shell/BootTables.h"
#include "economy/Economy.h"
#include "economy/ObjectDatabase.h"
#include "economy/ProgressionTables.h"
#include "engine/files/Resources.h"

GameTables::GameTables() {
  Resources::SetFolder(dataFolder());
  for (const TableLoadStep load : getTableLoadSteps()) load();
}

std::vector<CSVDatabase::Row> GameTables::GetRows(const std::string& table) {
  CSVDatabase reader;
  EXPECT_TRUE(reader.LoadFromPath("Database/" + table, true)) << table;
  std::vector<CSVDatabase::Row> rows;
  for (auto row = reader.GetFirst(); row; row = reader.GetNext()) rows.push_back(row);
  return rows;
}

GameTables::Names GameTables::GetColumn(const std::string& table, const std::string& column) {
  Names cells;
  for (const auto& row : GetRows(table)) cells.insert(row->GetString(column));
  cells.erase("");
  return cells;
}

GameTables::Names GameTables::GetPhraseTags() {
  Names tags;
  const auto dictionary = readDataXml("Database/Localization.xml");
  for (auto phrase : dictionary.document_element().children()) tags.insert(phrase.attribute("tag").value());
  return tags;
}

GameTables::Names GameTables::GetBuildings() {
  Names buildings;
  for (const Json::Member& building : ObjectDatabase::Instance().GetBuildings().Members())
    buildings.insert(building.name.AsText());
  return buildings;
}

std::vector<const EconomyLevelData*> GameTables::GetLevels(const std::string& building) {
  std::vector<const EconomyLevelData*> levels;
  while (const auto* row = EconomyDatabase::Instance().GetEntry(building, int(levels.size()) + 1))
    levels.push_back(row);
  return levels;
}

GameTables::Names GameTables::GetResources() {
  const auto& ids = Economy::Instance().GetAllResourceIDs();
  return {ids.begin(), ids.end()};
}

int GameTables::GetTopLevel() { return ExperienceDatabase::Instance().GetLevelCount(); }
