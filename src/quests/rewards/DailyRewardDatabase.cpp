#include "quests/rewards/DailyRewardDatabase.h"

#include <algorithm>
#include <cmath>

#include "core/framework/debug/Debug.h"
#include "economy/SettingsDatabase.h"

namespace {

int scaled(int amount, float multiplier) {
  constexpr float kStep = 5, kLimit = 1e9f;
  return int(std::clamp(std::ceil(multiplier * float(amount) / kStep) * kStep, -kLimit, kLimit));
}

DailyRewardDatabase::DailyRewardDataType crateNamed(std::string_view name) {
  if (name == "smallCrate") return DailyRewardDatabase::eSmallCrate;
  return name == "largeCrate" ? DailyRewardDatabase::eLargeCrate : DailyRewardDatabase::eNone;
}

std::optional<DailyRewardData> cycle(const std::vector<DailyRewardData>& rows, int index) {
  if (rows.empty()) return std::nullopt;
  return rows[size_t(std::max(index, 0)) % rows.size()];
}

}  // namespace

int DailyRewardData::GetCoins() const { return scaled(m_Coins, m_Multiplier); }
int DailyRewardData::GetPremium() const { return scaled(m_Premium, m_Multiplier); }

void DailyRewardDatabase::ParseRow(const CSVRow& entry) {
  if (entry.GetString("ID").empty()) return;
  const std::string& type = entry.GetString("Type");
  const DailyRewardData row{.m_Type = type == "day" ? eDayData : crateNamed(type),
                            .m_Crate = type == "day" ? crateNamed(entry.GetString("Crate")) : eNone,
                            .m_Coins = entry.GetInteger("Coins"),
                            .m_Premium = entry.GetInteger("Premium"),
                            .m_Item1 = entry.GetString("Item1"),
                            .m_Item1Amount = entry.GetInteger("Item1Amount"),
                            .m_People = entry.GetInteger("People")};
  switch (row.m_Type) {
    case eDayData:
      return m_Days.push_back(row);
    case eSmallCrate:
      return m_SmallCrates.push_back(row);
    case eLargeCrate:
      return m_LargeCrates.push_back(row);
    case eNone:
      Kiv::Debug::LogError("Invalid daily reward data type:", type);
  }
}

std::optional<DailyRewardData> DailyRewardDatabase::GetDataForDay(int day) const {
  const int index = std::max(day, 1) - 1;
  std::optional<DailyRewardData> row = cycle(m_Days, index);
  if (const int passes = row ? index / int(m_Days.size()) : 0; passes > 0) {
    const SettingsDatabase& settings = SettingsDatabase::Instance();
    row->m_Multiplier = std::min(1 + float(passes) * settings.GetFloatSetting("DAILY_REWARD_MULTIPLIER_STEP"),
                                 settings.GetFloatSetting("DAILY_REWARD_MAX_MULTIPLIER"));
  }
  return row;
}

std::optional<DailyRewardData> DailyRewardDatabase::GetSmallCrate(int numSofar) const {
  return cycle(m_SmallCrates, numSofar);
}

std::optional<DailyRewardData> DailyRewardDatabase::GetLargeCrate(int numSofar) const {
  return cycle(m_LargeCrates, numSofar);
}
