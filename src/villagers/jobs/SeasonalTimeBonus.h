#pragma once
#include <array>

#include "core/framework/data/CSVDatabase.h"

// By how much a job takes less time in each season. The bonus applies only after the first change of season.
class SeasonalTimeBonus {
 public:
  explicit SeasonalTimeBonus(const CSVDatabase::CSVRow& row);
  float Shorten(float seconds) const;  // for the current season

 private:
  std::array<float, 4> m_Bonus{};  // fractions of the whole time, by season
};
