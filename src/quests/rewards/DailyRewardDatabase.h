#pragma once
#include <optional>
#include <string>
#include <vector>

#include "core/shell/GameTable.h"

// What each day of a streak gives, and what the gift crates hold. All three lists start over after their last row.
class DailyRewardDatabase : public GameTable<DailyRewardDatabase> {
 public:
  static constexpr const char* kName = "Economy.DailyRewards";

  enum DailyRewardDataType { eDayData = 0, eSmallCrate = 1, eLargeCrate = 2, eNone = 3 };
  struct DailyRewardData {
    // The amounts after the multiplier, rounded up to a multiple of 5.
    int GetCoins() const;
    int GetPremium() const;

    DailyRewardDataType m_Type = eNone;
    DailyRewardDataType m_Crate = eNone;  // the crate that a day gives
    int m_Coins = 0, m_Premium = 0;
    std::string m_Item1;  // a resource in a crate
    int m_Item1Amount = 0;
    int m_People = 0;  // above 0: the day gives a villager
    float m_Multiplier = 1;
  };

  void ParseRow(const CSVRow& entry) override;

  // Each returns a copy of its row, or nothing when the list is empty.
  // Days count from 1. Every pass through the list raises the multiplier, up to a limit.
  std::optional<DailyRewardData> GetDataForDay(int day) const;
  std::optional<DailyRewardData> GetSmallCrate(int numSofar) const;
  std::optional<DailyRewardData> GetLargeCrate(int numSofar) const;

 private:
  std::vector<DailyRewardData> m_Days, m_SmallCrates, m_LargeCrates;
};

using DailyRewardData = DailyRewardDatabase::DailyRewardData;
