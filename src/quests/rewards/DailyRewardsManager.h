#pragma once
#include <cstdint>

#include "core/framework/Singleton.h"
#include "quests/rewards/DailyRewardDatabase.h"
#include "quests/rewards/RewardCrate.h"

class Json;

// Counts the days in a row on which the player came back, offers each day's gift until it is paid, and knows which gift
// crates stand on the island.
class DailyRewardsManager : public Singleton<DailyRewardsManager> {
 public:
  void Update();  // once a frame

  // ---- today's gift ----
  int GetRewardDay() const { return m_RewardDay; }
  bool RewardIsAvailable() const { return m_TodaysRewardAvailable; }
  // Whether a player who stays away until that game day finds a gift then.
  bool WillRewardBeAvailable(int64_t gameDay) const;
  void OnDailyRewardSeen();  // called when it is paid; until then the popup comes back
  // Removes the crates that stand on the island and places the day's crate, if it has one. An advert turns that into
  // one crate of each size.
  void OnClaimDailyReward(const DailyRewardData& data, bool advertReward);

  // ---- crates ----
  bool IsSmallCrateAvailable() const { return m_SmallCrateAvailable; }
  bool IsLargeCrateAvailable() const { return m_LargeCrateAvailable; }
  void ClaimCrate(RewardCrate::CrateType crate);  // the scavenge popup shows and pays what is inside

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);  // missing keys keep their values

 private:
  friend Singleton;
  DailyRewardsManager() = default;
  void CheckForNewDay();

  int m_RewardDay = -1;  // -1 before the player's level allows gifts, 0 on the first such day, which has none
  int m_GameDayOfLastUpdate = -100;
  bool m_TodaysRewardAvailable = false;
  int m_SmallCratesClaimed = 0, m_LargeCratesClaimed = 0;
  bool m_SmallCrateAvailable = false, m_LargeCrateAvailable = false;
  bool m_Deserialised = false;
  bool m_CratesSpawnedThisSession = false;  // such crates survive midnight
};
