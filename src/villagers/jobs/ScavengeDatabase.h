#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/shell/GameTable.h"

// A possible reward of one type of scavenging spot.
struct ScavengeRewardData {
  std::string m_PrizeId, m_BuildingId;
  int m_MinXp = 0, m_MaxXp = 0;  // player levels, both included
  float m_Weighting = 0;
  float m_BiasWeighting = 0;  // the weight while the player owns none of the resource; 0 when unused
  std::string m_Reward;

  bool IsForLevel(int level) const { return m_MinXp <= level && level <= m_MaxXp; }
};

// The table of scavenging rewards.
class ScavengeDatabase : public GameTable<ScavengeDatabase> {
 public:
  static constexpr const char* kName = "Economy.Scavengables";
  using Rewards = std::vector<const ScavengeRewardData*>;
  const OrderedMap<ScavengeRewardData>& GetAllRewards() const { return m_ScavangeDataById; }
  Rewards GetAllRewardsForLevel(int level) const;
  const ScavengeRewardData* GetRewardData(std::string_view prizeId) const { return m_ScavangeDataById.Find(prizeId); }
  // Draws a reward by weight, for one type of spot or for a random one; null when the level has none.
  const ScavengeRewardData* GetRandomRewardForLevel(std::string_view buildingId, int level) const;
  const ScavengeRewardData* GetRandomRewardForLevel(int level) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<ScavengeRewardData> m_ScavangeDataById;
  OrderedMap<Rewards> m_ScavengeDataByBuilding;
};
