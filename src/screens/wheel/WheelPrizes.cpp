#include "screens/wheel/WheelPrizes.h"

#include <algorithm>

#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"

int wheelSetting(const char* name) { return SettingsDatabase::Instance().GetIntSetting(name); }

namespace {

using Prizes = std::vector<PotentialPrize>;

int maxStandardValue() { return wheelSetting("CASINO_MAX_STANDARD_PRIZE_PREMIM_VALUE"); }

int premiumCost(const PotentialPrize& prize) {
  return Economy::Instance().GetPremiumCostForResource(prize.ID, prize.Amount);
}

// Lowers the amount until the prize is worth at most `maxValue` pearls. False when even one unit is worth more.
bool trimToValue(PotentialPrize& prize, int maxValue) {
  while (prize.Amount > 1 && premiumCost(prize) > maxValue) prize.Amount--;
  return premiumCost(prize) <= maxValue;
}

PotentialPrize take(Prizes& prizes, int index) {
  PotentialPrize taken = std::move(prizes[size_t(index)]);
  prizes.erase(prizes.begin() + index);
  return taken;
}

// A quarter of the level, rounded up to a round number.
int xpPrize(int levelSpan) {
  const int unit = levelSpan < 4000 ? 100 : 1000;
  return (levelSpan / 4 + unit - 1) / unit * unit;
}

size_t highValueWedges(int spinPrice) {
  const int surcharge = spinPrice - wheelSetting("CASINO_SPIN_START_PRICE");
  const int increment = wheelSetting("CASINO_SPIN_PRICE_INCREMENT");
  return surcharge < 1 || increment < 1 ? 1 : size_t(1 + std::min(surcharge / increment, 4));
}

class WheelBuilder {
 public:
  WheelBuilder(const WheelSituation& situation, const RandomInteger& random)
      : m_situation(situation), m_random(random) {
    for (const auto& [id, amount] : situation.m_NeededResources)
      m_candidates.push_back({PotentialPrize::eResource, id, amount});
    std::ranges::stable_sort(m_candidates, std::ranges::greater(), premiumCost);
  }

  Prizes Build() {
    if (m_situation.m_IsLowValueMode)
      Add(PotentialPrize::eCoins, 1);
    else
      AddHighValuePrizes();
    AddSmallPrizes();
    AddNeededResources();
    FillWithCurrency();
    for (PotentialPrize& prize : m_wheel) std::swap(prize, m_wheel[size_t(m_random(0, kWheelWedges - 1))]);
    return std::move(m_wheel);
  }

 private:
  bool IsFull() const { return m_wheel.size() >= kWheelWedges; }
  void Add(PotentialPrize::PrizeType type, int amount) { m_wheel.push_back({type, "", amount}); }
  PotentialPrize TakeRandom(Prizes& prizes) const { return take(prizes, m_random(0, int(prizes.size()) - 1)); }

  void AddHighValuePrizes() {
    const PotentialPrize pearls{PotentialPrize::ePremium, "", m_situation.m_SpinPrice + 20};
    const PotentialPrize xp{PotentialPrize::eXP, "", xpPrize(m_situation.m_LevelXpSpan)};
    Prizes pool{xp.Amount > 0 ? xp : pearls, pearls};  // the last level has no span, so its XP prize would be 0
    if (m_situation.m_HighValuePrizesWon >= 1) MoveValuableCandidates(pool);
    const size_t wedges = highValueWedges(m_situation.m_SpinPrice);
    if (pool.size() < wedges) pool.push_back(pearls);
    while (m_wheel.size() < wedges && !pool.empty()) m_wheel.emplace_back(TakeRandom(pool)).m_isHighValue = true;
  }

  // Only the first candidate is ever looked at, so one that does not qualify ends the search.
  void MoveValuableCandidates(Prizes& pool) {
    for (int moved = 0; moved < 5 && !m_candidates.empty(); moved++) {
      PotentialPrize& best = m_candidates.front();
      if (premiumCost(best) < maxStandardValue()) return;
      if (!trimToValue(best, wheelSetting("CASINO_MAX_HIGH_VALUE_PRIZE_VALUE"))) return;
      pool.push_back(take(m_candidates, 0));
    }
  }

  void AddSmallPrizes() {
    Add(PotentialPrize::ePremium, m_situation.m_IsLowValueMode ? 1 : 3);
    if (m_random(0, 9) >= 6) Add(PotentialPrize::ePremium, 10);
    if (m_random(0, 9) >= 7) Add(PotentialPrize::eFreeSpin, 1);
  }

  void AddNeededResources() {
    while (!m_candidates.empty() && !IsFull()) {
      PotentialPrize prize = TakeRandom(m_candidates);
      prize.Amount = std::min(prize.Amount, wheelSetting("CASINO_MAX_RESOURCE_PRIZE_AMOUNT"));
      if (trimToValue(prize, maxStandardValue())) m_wheel.push_back(std::move(prize));
    }
  }

  void FillWithCurrency() {
    while (!IsFull()) {
      Add(PotentialPrize::ePremium, 5 * m_random(1, 4));
      if (!IsFull()) Add(PotentialPrize::eCoins, 5 * m_random(1, 19));
    }
  }

  const WheelSituation& m_situation;
  const RandomInteger& m_random;
  Prizes m_candidates;  // needed resources that are not on the wheel yet, most valuable first
  Prizes m_wheel;
};

bool isHighValuePrizeDue(const WheelSituation& situation) {
  const float minRatio = SettingsDatabase::Instance().GetFloatSetting("CASINO_MIN_HIGH_PRIZE_WIN_RATIO");
  const int won = situation.m_HighValuePrizesWon, spins = situation.m_SpinsUsed;
  return won < 1 || (spins > 0 && float(won) / float(spins) < minRatio);
}

}  // namespace

Prizes buildWheelPrizes(const WheelSituation& situation, const RandomInteger& random) {
  return WheelBuilder(situation, random).Build();
}

int chooseWonPrize(const Prizes& prizes, const WheelSituation& situation, const RandomInteger& random) {
  const int last = int(prizes.size()) - 1;
  if (isHighValuePrizeDue(situation))
    for (int i = last; i >= 0; i--)
      if (prizes[size_t(i)].m_isHighValue) return i;
  return random(0, last);
}
