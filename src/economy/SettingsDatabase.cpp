/*
 * Reads the settings tables into memory and answers lookups by name. LoadDatabase refills each
 * container through forEachRow, and ParseSettings lays overrides over the table values as each row
 * is read. The getters for single settings all go through Find, which logs a missing key, and the
 * integer and boolean ones are derived from the stored number and text. The starting bundle mixes
 * both sources: its items come from a table, its coins and premium from settings at the time of
 * the request.
 */
#include "economy/SettingsDatabase.h"

#include <algorithm>

#include "core/framework/data/CSVDatabase.h"
#include "core/framework/debug/Debug.h"
#include "core/shell/CloudDatabaseManager.h"
#include "economy/ProgressionTables.h"
#include "engine/base/Maths.h"
#include "services/analytics/ABTestingManager.h"

SettingsDatabase& SettingsDatabase::Instance() {
  static SettingsDatabase instance;
  return instance;
}

void SettingsDatabase::LoadDatabase() {
  // This also drops values that were set through SetSetting since the last load.
  m_Settings.clear();
  ParseSettings("Settings.GameplaySettings");
  ParseSettings("Settings.WellBeing");
  ParseStartingItems();
  ParseToolsList();
  ParseSeasonalMessages();
  ParsePeopleCosts();
}

// ---- reading ----

// Calls `read` for each row whose first column is filled and is no comment.
static void forEachRow(const std::string& table, std::string_view keyColumn, auto read) {
  CSVDatabase rows(table);
  rows.LoadFromData(CloudDatabaseManager::Instance().GetDatabase(table), false);
  for (auto row = rows.GetFirst(); row; row = rows.GetNext()) {
    const std::string& key = row->GetString(keyColumn);
    // A "//" anywhere in the key makes the row a comment, not just at its start.
    if (!key.empty() && key.find("//") == std::string::npos) read(key, *row);
  }
}

void SettingsDatabase::SetSetting(const std::string& key, const std::string& value) {
  // The number is parsed once here, so text and number change together and lookups need no
  // parsing.
  m_Settings[key] = {value, CSVDatabase::CSVValue(value).m_NumberValue};
}

void SettingsDatabase::ParseSettings(const std::string& table) {
  forEachRow(table, "Key", [this](const std::string& key, const CSVDatabase::CSVRow& row) {
    SetSetting(key, row.GetString("Value"));
    // A content server override beats the table, and a test group's value beats both.
    if (CloudDatabaseManager::IsInstanced())
      if (const auto value = CloudDatabaseManager::Instance().GetSettingOverride(key); value && !value->empty())
        SetSetting(key, *value);
    // Asked last, so that its value overwrites the one before. An empty value counts as no
    // override and cannot blank a setting.
    if (ABTestingManager::IsInstanced())
      if (const auto value = ABTestingManager::Instance().GetSettingOverride(key); value && !value->empty())
        SetSetting(key, *value);
  });
}

void SettingsDatabase::ParseStartingItems() {
  // A new bundle for each load: whoever still holds the earlier pointer keeps the old items, and
  // amounts do not add up over several loads.
  m_StartingBundle = std::make_shared<ResourceBundle>();
  forEachRow("Settings.StartingItems", "ResourceID", [this](const std::string& id, const CSVDatabase::CSVRow& row) {
    addToBundle(*m_StartingBundle, id, row.GetInteger("Qty"));
  });
}

void SettingsDatabase::ParseToolsList() {
  m_ToolsList.clear();
  forEachRow("Settings.StoreTools", "ResourceID",
             [this](const std::string& id, const CSVDatabase::CSVRow&) { m_ToolsList.push_back(id); });
}

void SettingsDatabase::ParseSeasonalMessages() {
  m_SeasonalPopups.clear();
  forEachRow("Settings.SeasonalMessages", "PopupID", [this](const std::string& id, const CSVDatabase::CSVRow& row) {
    SeasonalPopup popup{id, row.GetString("Title"), row.GetString("Body"), {}};
    popup.m_Dates.Read(row.GetString("StartDate"), row.GetString("EndDate"));
    // A message whose dates are not set after reading is left out.
    if (popup.m_Dates.IsSet()) m_SeasonalPopups.push_back(std::move(popup));
  });
}

void SettingsDatabase::ParsePeopleCosts() {
  m_PeopleCosts.clear();
  forEachRow("Settings.PeopleCosts", "ExistingPeople", [this](const std::string&, const CSVDatabase::CSVRow& row) {
    m_PeopleCosts[row.GetInteger("ExistingPeople")] = row.GetInteger("CostCoins");
  });
}

// ---- queries ----

const SettingsDatabase::Setting* SettingsDatabase::Find(std::string_view key) const {
  const auto found = m_Settings.find(key);
  if (found != m_Settings.end()) return &found->second;
  Kiv::Debug::LogError("No setting called ", key);
  return nullptr;
}

float SettingsDatabase::GetFloatSetting(std::string_view key) const {
  const Setting* setting = Find(key);
  return setting ? setting->m_FloatValue : 0;
}

// The value passes through a float, so whole numbers are sure to be exact only up to 16,777,216.
int SettingsDatabase::GetIntSetting(std::string_view key) const { return toInt(GetFloatSetting(key)); }

const std::string& SettingsDatabase::GetStringSetting(std::string_view key) const {
  // Static, because the caller gets a reference that must outlive this call.
  static const std::string none;
  const Setting* setting = Find(key);
  return setting ? setting->m_StringValue : none;
}

bool SettingsDatabase::GetBoolSetting(std::string_view key) const {
  const std::string& text = GetStringSetting(key);
  // Only the first character counts: "true", "Yes" and "1" are true, while "0", "no", "on" and an
  // empty text are false.
  return !text.empty() && std::string_view("tTyY1").find(text[0]) != std::string_view::npos;
}

std::shared_ptr<const ResourceBundle> SettingsDatabase::GetStartingBundle() {
  // Written into the shared bundle on each call, so a changed setting shows up, also for those who
  // got the bundle earlier.
  m_StartingBundle->m_Coins = GetIntSetting("STARTING_COINS");
  m_StartingBundle->m_Premium = GetIntSetting("STARTING_PREMIUM");
  return m_StartingBundle;
}

bool SettingsDatabase::IsItemATool(std::string_view itemId) const {
  return std::find(m_ToolsList.begin(), m_ToolsList.end(), itemId) != m_ToolsList.end();
}

int SettingsDatabase::GetNewPersonCost(int existingPeople) const {
  if (existingPeople < 0) return 0;
  // Looks for the last row that is not above the count. With rows 0 for 100 coins and 5 for 250, 4
  // people give 100, and 5 or 7 people give 250. If the table is empty or the count lies below its
  // first row, there is no previous element to step back to and the cost is 0.
  auto above = m_PeopleCosts.upper_bound(existingPeople);
  return above == m_PeopleCosts.begin() ? 0 : std::prev(above)->second;
}
