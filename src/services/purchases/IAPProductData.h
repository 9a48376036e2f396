#pragma once
#include <string>

// One product that can be bought with money.
struct IAPProductData {
  std::string m_ProductId;
  int m_PremiumReward = 0;  // 0: a crate
};
