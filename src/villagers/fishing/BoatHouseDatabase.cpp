/*
 * Loads the expedition table row by row, and finds a row by its id or by which ids were used
 * before.
 */
#include "villagers/fishing/BoatHouseDatabase.h"

#include <algorithm>

#include "economy/ProgressionTables.h"
#include "engine/base/Random.h"

void BoatHouseDatabase::ParseRow(const CSVRow& entry) {
  // Appending to a deque leaves earlier rows in place, so pointers to them stay valid.
  m_Rows.push_back(
      {entry.GetInteger("ID"), readBundle(entry, "Resource", "ResQty"), readBundle(entry, "Product", "ProdQty")});
}

const BoatHouseDatabase::BoatHouseDatabaseRow* BoatHouseDatabase::GetExpeditionData(int id) const {
  const auto found = std::find_if(m_Rows.begin(), m_Rows.end(), [id](const auto& row) { return row.m_ID == id; });
  return found == m_Rows.end() ? nullptr : &*found;
}

const BoatHouseDatabase::BoatHouseDatabaseRow* BoatHouseDatabase::GetNextExpedition(
    const std::vector<int>& usedIDs) const {
  for (const auto& row : m_Rows)
    if (std::find(usedIDs.begin(), usedIDs.end(), row.m_ID) == usedIDs.end()) return &row;
  // The test for emptiness comes first because there is no row to pick from.
  return m_Rows.empty() ? nullptr : &m_Rows[size_t(Random::Range(0, int(m_Rows.size())))];
}
