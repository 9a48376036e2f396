#pragma once
#include <string>

#include "core/framework/data/CSVDatabase.h"

// The text of a table, downloaded or built in.
std::string readTable(const char* name);

// A singleton table of game rules. It is read only once, because other objects keep pointers to its rows.
//
//   class CraftingDatabase : public GameTable<CraftingDatabase> {
//    public:
//     static constexpr const char* kName = "Economy.Crafting";
//     void ParseRow(const CSVRow& entry) override;
//   };
template <class Table>
class GameTable : public CSVDatabase {
 public:
  GameTable() : CSVDatabase(Table::kName) {}
  static Table& Instance() {
    static Table instance;
    return instance;
  }

  void LoadDatabase() {
    if (m_isRead) return;
    LoadFromData(readTable(Table::kName), true);
    UnloadCSVData();
  }

  bool LoadFromData(std::string_view data, bool handleDuplicateKeys) {
    m_isRead = CSVDatabase::LoadFromData(data, handleDuplicateKeys) && GetRowCount() > 0;
    return m_isRead;
  }

 private:
  bool m_isRead = false;
};
