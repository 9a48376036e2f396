/*
 * Reads the voyage table into rows and picks voyages from them. LoadDatabase has to run first,
 * since the lookups search just what ParseRow has stored. They hand out pointers into m_Rows, so
 * rows are appended and never removed or reloaded.
 */
#include "villagers/BoatHouseDatabase.h"

#include <algorithm>
#include <cctype>

#include "core/framework/Debug.h"
#include "core/shell/CloudDatabaseManager.h"
#include "engine/base/Random.h"

BoatHouseDatabase& BoatHouseDatabase::Instance() {
  static BoatHouseDatabase instance;
  return instance;
}

void BoatHouseDatabase::LoadDatabase() {
  if (!m_Rows.empty()) return;  // others hold on to its rows
  LoadFromData(CloudDatabaseManager::Instance().GetDatabase("Settings.BoatHouse"), true);
  UnloadCSVData();
}

// Pairs of columns, "Resource1" with "ResQty1" and so on, until a number has no column.
static ResourceBundle readBundle(const CSVDatabase::CSVRow& row, const std::string& item, const std::string& quantity) {
  ResourceBundle bundle;
  // Numbers must run without a gap: with Resource1 and Resource3 but no Resource2, the loop stops
  // at 2 and the third is not read.
  for (int number = 1; row.GetValue(item + std::to_string(number)); number++) {
    const std::string& id = row.GetString(item + std::to_string(number));
    const int amount = row.GetInteger(quantity + std::to_string(number));
    std::string lower = id;
    std::transform(lower.begin(), lower.end(), lower.begin(), [](unsigned char c) { return char(std::tolower(c)); });
    // The two currencies match in any letter case and add up when named repeatedly, so Coins 50
    // and coins 20 give 70. Other ids keep their spelling.
    if (lower == "coins")
      bundle.m_Coins += amount;
    else if (lower == "premium")
      bundle.m_Premium += amount;
    else if (!id.empty() && !bundle.SetResource(id, amount))
      Kiv::Debug::LogError("Voyage ", row.GetString("ID"), " names ", id, " twice; the first one counts.");
  }
  return bundle;
}

void BoatHouseDatabase::ParseRow(const CSVRow& entry) {
  // Appending to a deque leaves pointers to its existing elements valid, which a vector would not
  // guarantee.
  m_Rows.push_back(
      {entry.GetInteger("ID"), readBundle(entry, "Resource", "ResQty"), readBundle(entry, "Product", "ProdQty")});
}

const BoatHouseDatabase::BoatHouseDatabaseRow* BoatHouseDatabase::GetExpeditionData(int id) const {
  // If two rows share an ID, the earlier one is found.
  const auto found = std::find_if(m_Rows.begin(), m_Rows.end(), [id](const auto& row) { return row.m_ID == id; });
  return found == m_Rows.end() ? nullptr : &*found;
}

const BoatHouseDatabase::BoatHouseDatabaseRow* BoatHouseDatabase::GetNextExpedition(
    const std::vector<int>& usedIDs) const {
  for (const auto& row : m_Rows)
    if (std::find(usedIDs.begin(), usedIDs.end(), row.m_ID) == usedIDs.end()) return &row;
  // Once every ID is used, voyages repeat at random.
  return m_Rows.empty() ? nullptr : &m_Rows[size_t(Random::Range(0, int(m_Rows.size())))];
}
