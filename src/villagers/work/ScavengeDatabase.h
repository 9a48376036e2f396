#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/shell/GameTable.h"

// What may be found when foraging at one kind of object.
struct ScavengeRewardData {
  std::string m_PrizeId, m_BuildingId;
  int m_MinXp = 0, m_MaxXp = 0;  // whole levels, both included
  float m_Weighting = 0;
  float m_BiasWeighting = 0;  // counts instead while the player owns none of it; 0: not used
  std::string m_Reward;

  bool IsForLevel(int level) const { return m_MinXp <= level && level <= m_MaxXp; }
};

// All that can be found.
class ScavengeDatabase : public GameTable<ScavengeDatabase> {
 public:
  static constexpr const char* kName = "Economy.Scavengables";
  using Rewards = std::vector<const ScavengeRewardData*>;
  const OrderedMap<ScavengeRewardData>& GetAllRewards() const { return m_ScavangeDataById; }
  Rewards GetAllRewardsForLevel(int level) const;
  const ScavengeRewardData* GetRewardData(std::string_view prizeId) const { return m_ScavangeDataById.Find(prizeId); }
  // Drawn by weight from what an object, or any object, holds at a level; null when that is nothing.
  const ScavengeRewardData* GetRandomRewardForLevel(std::string_view buildingId, int level) const;
  const ScavengeRewardData* GetRandomRewardForLevel(int level) const;

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<ScavengeRewardData> m_ScavangeDataById;
  OrderedMap<Rewards> m_ScavengeDataByBuilding;
};
