/*
 * Turns table rows into lookups for levels, experience and icons. The level lists grow together,
 * one entry per row, so index level - 1 refers to the same row in each. Lookups differ in what
 * they do outside the table: some use the last row, others a default, an empty bundle or null.
 */
#include "economy/ProgressionTables.h"

#include <algorithm>

#include "engine/base/Log.h"
#include "engine/base/Maths.h"
#include "engine/base/Text.h"

void addToBundle(ResourceBundle& bundle, const std::string& id, int amount) {
  // Only for the comparison; a resource is stored under its id as written.
  const std::string kind = toLower(id);
  // Added as double because the sum of two ints can overflow. Repeated coins, pearls or people add
  // up, whereas a repeated resource keeps its first amount.
  const auto add = [amount](int& sum) { sum = toInt(double(sum) + amount); };
  if (kind == "coins")
    add(bundle.m_Coins);
  else if (kind == "premium")
    add(bundle.m_Premium);
  else if (kind == "people")
    add(bundle.m_People);
  else if (!bundle.SetResource(id, amount))
    logError("A reward names " + id + " twice; the first amount counts.");
}

ResourceBundle readBundle(const CSVDatabase::CSVRow& row, const std::string& idColumn,
                          const std::string& amountColumn) {
  ResourceBundle bundle;
  // A gap ends the reading: with Reward1, Reward2 and Reward4, only the first two are read. An
  // empty id in an existing column is just skipped.
  for (int n = 1; row.GetValue(idColumn + std::to_string(n)); n++) {
    const std::string& id = row.GetString(idColumn + std::to_string(n));
    if (!id.empty()) addToBundle(bundle, id, row.GetInteger(amountColumn + std::to_string(n)));
  }
  return bundle;
}

// ---- levels ----

void ExperienceDatabase::ParseRow(const CSVRow& entry) {
  m_XpLevelThreshold.push_back(entry.GetInteger("Threshold"));
  m_MaxQuests.push_back(entry.GetInteger("MaxQuests"));
  m_Rewards.push_back(std::make_shared<const ResourceBundle>(readBundle(entry, "Reward", "Qty")));
  m_RawData.push_back(m_CurrentRow);
}

// The entry of a level from 1 on; levels past the end read the last.
template <class T>
static const T* atLevel(const std::vector<T>& list, int level) {
  // With 10 rows, level 12 gives min(12, 10) - 1 = 9, the last row.
  return list.empty() || level <= 0 ? nullptr : &list[std::min(size_t(level), list.size()) - 1];
}

int ExperienceDatabase::GetXpThreshold(int level) const {
  const int* threshold = atLevel(m_XpLevelThreshold, level);
  return threshold ? *threshold : -1;
}

int ExperienceDatabase::GetMaxQuests(int level) const {
  const int* most = atLevel(m_MaxQuests, level);
  // 5 applies below level 1 and for an empty table.
  return most ? *most : 5;
}

// Does not reuse the last row, so levels past the end do not repeat its reward. The result is
// never null.
std::shared_ptr<const ResourceBundle> ExperienceDatabase::GetReward(int level) const {
  const bool isListed = level >= 1 && level <= GetLevelCount();
  return isListed ? m_Rewards[size_t(level - 1)] : std::make_shared<const ResourceBundle>();
}

const CSVDatabase::CSVRow* ExperienceDatabase::GetRawXPData(int level) const {
  // Levels below 1 read the first row.
  const Row* row = atLevel(m_RawData, std::max(level, 1));
  return row ? row->get() : nullptr;
}

// ---- what resources are worth ----

void ResourceXPDatabase::ParseRow(const CSVRow& entry) {
  if (const std::string& id = entry.GetString("ResourceID"); !id.empty()) m_Mappings[id] = entry.GetNumber("XPPercent");
}

float ResourceXPDatabase::GetMapping(std::string_view resourceId) const {
  const float* own = m_Mappings.Find(resourceId);
  // Resources without their own row share the row "Default".
  return own ? *own : m_Mappings.Get("Default");
}

// ---- icons ----

void ResourceIconsDatabase::ParseRow(const CSVRow& entry) {
  const std::string &id = entry.GetString("ResourceID"), &icon = entry.GetString("IconName");
  // An incomplete row is ignored, so its resource keeps the conventional icon name.
  if (!id.empty() && !icon.empty()) m_Mappings[id] = icon;
}

const std::string* ResourceIconsDatabase::GetMapping(std::string_view resourceId) const {
  return m_Mappings.Find(resourceId);
}
