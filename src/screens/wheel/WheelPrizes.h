#pragma once
#include <functional>
#include <vector>

#include "core/framework/OrderedMap.h"
#include "screens/wheel/PotentialPrize.h"

// The rules that fill the prize wheel and decide where it stops.

inline constexpr int kWheelWedges = 8;
int wheelSetting(const char* name);  // one of the "CASINO_" settings, which hold the limits

// Returns an integer from `first` to `last`, both included.
using RandomInteger = std::function<int(int first, int last)>;

// What the prizes depend on.
struct WheelSituation {
  bool m_IsLowValueMode = true;  // the day's free spin has no high-value wedge
  int m_SpinPrice = 0;           // a higher price brings more high-value wedges
  int m_HighValuePrizesWon = 0, m_SpinsUsed = 0;
  int m_LevelXpSpan = 0;  // the experience from the start of the player's level to its end
  OrderedMap<int> m_NeededResources;
};

std::vector<PotentialPrize> buildWheelPrizes(const WheelSituation& situation, const RandomInteger& random);
// The index of the prize that the next spin wins. A player who has had too few high-value prizes gets one.
int chooseWonPrize(const std::vector<PotentialPrize>& prizes, const WheelSituation& situation,
                   const RandomInteger& random);
