#pragma once
#include <deque>
#include <vector>

#include "core/framework/CSVDatabase.h"
#include "economy/ResourceBundle.h"

// "Settings.BoatHouse": the voyages, one after the other.
class BoatHouseDatabase : public CSVDatabase {
 public:
  struct BoatHouseDatabaseRow {
    int m_ID = -1;
    ResourceBundle m_Costs, m_Rewards;
  };
  static BoatHouseDatabase& Instance();
  void LoadDatabase();
  const std::deque<BoatHouseDatabaseRow>& GetAllData() const { return m_Rows; }
  const BoatHouseDatabaseRow* GetExpeditionData(int id) const;  // null when there is none
  // The first that is not used yet, then any; null for an empty table.
  const BoatHouseDatabaseRow* GetNextExpedition(const std::vector<int>& usedIDs) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::deque<BoatHouseDatabaseRow> m_Rows;
};
