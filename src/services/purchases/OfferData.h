#pragma once
#include <string>
#include <utility>
#include <vector>

// A period in which some products give more.
struct OfferData {
  int m_DelayDays = 0, m_AvailableDays = 0;
  std::vector<std::pair<std::string, int>> m_BonusPercentages;  // product id, percent
};
