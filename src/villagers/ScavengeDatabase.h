#pragma once
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/CSVDatabase.h"

// What may be found when foraging at one kind of object.
struct ScavengeRewardData {
  std::string m_PrizeId, m_BuildingId;
  int m_MinXp = 0, m_MaxXp = 0;  // whole levels, both included
  float m_Weighting = 0;
  float m_BiasWeighting = 0;  // counts instead while the player owns none of it; 0: not used
  std::string m_Reward;
};

// "Economy.Scavengables".
class ScavengeDatabase : public CSVDatabase {
 public:
  using Rewards = std::vector<const ScavengeRewardData*>;
  static ScavengeDatabase& Instance();
  void LoadDatabase();
  const OrderedMap<ScavengeRewardData>& GetAllRewards() const { return m_ScavangeDataById; }
  Rewards GetAllRewardsForLevel(int level) const;
  // One row for an object, drawn by weight for the player's level; null when none can come.
  const ScavengeRewardData* GetReward(std::string_view buildingId) const;
  const ScavengeRewardData* GetRewardById(std::string_view prizeId) const { return m_ScavangeDataById.Find(prizeId); }

 private:
  void ParseRow(const CSVRow& entry) override;
  OrderedMap<ScavengeRewardData> m_ScavangeDataById;
  OrderedMap<Rewards> m_ScavengeDataByBuilding;
};
