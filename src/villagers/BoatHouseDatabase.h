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
  const BoatHouseDatabaseRow* GetRow(int id) const;  // null when there is none
  const BoatHouseDatabaseRow* GetNextExpedition(const std::vector<int>& usedIds) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  std::deque<BoatHouseDatabaseRow> m_Rows;
};
