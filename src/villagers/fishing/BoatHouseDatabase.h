#pragma once
#include <deque>
#include <vector>

#include "core/shell/GameTable.h"
#include "economy/ResourceBundle.h"

// The table of expeditions, in the order in which they are offered.
class BoatHouseDatabase : public GameTable<BoatHouseDatabase> {
 public:
  static constexpr const char* kName = "Settings.BoatHouse";
  struct BoatHouseDatabaseRow {
    int m_ID = -1;
    ResourceBundle m_Costs, m_Rewards;
  };
  const std::deque<BoatHouseDatabaseRow>& GetAllData() const { return m_Rows; }
  const BoatHouseDatabaseRow* GetExpeditionData(int id) const;  // null for an unknown id
  // The first row that was not used yet, or a random one when all were; null for an empty table.
  const BoatHouseDatabaseRow* GetNextExpedition(const std::vector<int>& usedIDs) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::deque<BoatHouseDatabaseRow> m_Rows;
};
