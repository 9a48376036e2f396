// Fills a bought crate with what the player needs most: resources for open quests and for the next buildings, some
// pearls, and the scavenged items of which the player owns the fewest.
#include <algorithm>
#include <cstdint>
#include <vector>

#include "core/framework/config/GameConfig.h"
#include "core/framework/debug/Debug.h"
#include "economy/Economy.h"
#include "economy/NeededResources.h"
#include "economy/ResourceBundle.h"
#include "villagers/jobs/ScavengeDatabase.h"

namespace {

class CrateFiller {
 public:
  CrateFiller(ResourceBundle& crate, int target) : m_crate(crate), m_target(target), m_remaining(target) {}

  void Fill() {
    for (const auto& [id, amount] : findNeededResources()) AddCandidate(id, amount);
    TakeMostValuable();
    AddPremium();
    AddScarceResources();
    Kiv::Debug::Log("Generated Resource Bundle worth ", m_target - m_remaining, " premium, containing: \n",
                    m_crate.ToString());
  }

 private:
  // A candidate for the crate. Its price is updated with its amount.
  class PotentialPrize {
   public:
    explicit PotentialPrize(std::string id) : ID(std::move(id)) {}
    void SetAmount(int amount) {
      m_amount = amount;
      m_premiumCost = Economy::Instance().GetPremiumCostForResource(ID, amount);
    }
    int Amount() const { return m_amount; }
    int PremiumCost() const { return m_premiumCost; }
    const std::string ID;

   private:
    int m_amount = 0, m_premiumCost = 0;
  };
  using Candidates = OrderedMap<PotentialPrize>;

  void AddCandidate(const std::string& id, int amount) {
    if (m_candidates.Add(id, id)) m_candidates.Find(id)->SetAmount(amount);
  }

  int SlotsInUse() const { return int(m_crate.m_Resources.Size()) + (m_crate.m_Premium > 0); }

  bool IsAffordable(const PotentialPrize& prize) const { return prize.PremiumCost() <= 2 * int64_t(m_target); }

  void Take(const PotentialPrize& prize) {
    if (!IsAffordable(prize) || m_crate.m_Resources.Has(prize.ID)) return;
    m_crate.SetResource(prize.ID, prize.Amount());
    m_remaining -= prize.PremiumCost();
  }

  std::vector<const PotentialPrize*> Sorted(auto before) const {
    std::vector<const PotentialPrize*> sorted;
    for (const auto& [id, prize] : m_candidates) sorted.push_back(&prize);
    std::stable_sort(sorted.begin(), sorted.end(), before);
    return sorted;
  }

  void TakeMostValuable() {
    const auto prizes = Sorted([](auto* a, auto* b) { return a->PremiumCost() > b->PremiumCost(); });
    for (size_t i = 0; i < prizes.size() && i < GameConfig::IAP_CHEST_MAX_ITEM_COUNT; i++) {
      Take(*prizes[i]);
      if (m_remaining < 1) return;
    }
  }

  void AddPremium() {
    if (SlotsInUse() >= GameConfig::IAP_CHEST_MAX_ITEM_COUNT || m_crate.m_Premium > 0) return;
    m_crate.m_Premium = m_remaining >= 1 ? m_remaining / 5 * 5 : 5;
    m_remaining -= m_crate.m_Premium;
  }

  void AddScarceResources() {
    const int free = GameConfig::IAP_CHEST_MAX_ITEM_COUNT - SlotsInUse();
    if (free < 1) return;
    m_candidates.Clear();
    for (const auto* find : ScavengeDatabase::Instance().GetAllRewardsForLevel(Economy::Instance().XpLevelTruncated()))
      AddCandidate(find->m_Reward, 2);
    const auto owned = [](auto* prize) { return Economy::Instance().GetResourceAmount(prize->ID); };
    const auto prizes = Sorted([&](auto* a, auto* b) {
      return owned(a) != owned(b) ? owned(a) < owned(b) : a->PremiumCost() < b->PremiumCost();
    });
    for (size_t i = 0; i < prizes.size() && int(i) < free; i++) Take(*prizes[i]);
  }

  ResourceBundle& m_crate;
  const int m_target;
  int m_remaining;  // value not used yet; may become negative
  Candidates m_candidates;
};

}  // namespace

void ResourceBundle::GenerateItemsOfValue(int targetPremiumValue) { CrateFiller(*this, targetPremiumValue).Fill(); }
