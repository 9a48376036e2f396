#pragma once
#include "core/framework/CSVDatabase.h"

// Reads the newest text of a table. False when it has no rows.
bool readNewest(CSVDatabase& table, const char* name);

// A table of the game's rules, of which there is one. It is read at the start; until the end others hold on to its
// rows.
//
//   class CraftingDatabase : public GameTable<CraftingDatabase> {
//    public:
//     static constexpr const char* kName = "Economy.Crafting";
//     void ParseRow(const CSVRow& entry) override;
//   };
template <class Table>
class GameTable : public CSVDatabase {
 public:
  static Table& Instance() {
    static Table instance;
    return instance;
  }

  void LoadDatabase() { m_isRead = m_isRead || readNewest(*this, Table::kName); }

 private:
  bool m_isRead = false;
};
