#pragma once
#include <string>

// What one wedge of the prize wheel holds.
struct PotentialPrize {
  enum PrizeType { eResource = 0, ePeople = 1, eCoins = 2, ePremium = 3, eXP = 4, eFreeSpin = 5 };

  PrizeType m_PrizeType = eCoins;
  std::string ID;  // of the resource; "" for the other types
  int Amount = 0;
  bool m_isHighValue = false;
};
