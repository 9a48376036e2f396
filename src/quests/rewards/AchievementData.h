#pragma once
#include <array>
#include <string>
#include <vector>

#include "core/framework/data/CSVDatabase.h"

class Json;

// One achievement: a count made of statistics, and three stars that are claimed in order as the count reaches their
// targets. Each star pays pearls.
class AchievementData {
 public:
  static constexpr size_t kStars = 3;

  explicit AchievementData(const CSVDatabase::CSVRow& row);

  std::string GetTitleTag() const { return m_ID + "_Title"; }
  std::string GetDescriptionTag() const { return m_ID + "_Description"; }
  const std::string& GetPlatformID() const;  // its id in the current vendor's service

  // ---- progress toward the lowest unclaimed star; target and reward are 0 when all are claimed ----
  int GetCount() const;
  int GetTarget() const { return HasClaimedAllStars() ? 0 : m_Counts[GetNextStar()]; }
  int GetNextReward() const { return HasClaimedAllStars() ? 0 : m_Rewards[GetNextStar()]; }
  float GetCompletionRatio() const;  // 0 at the previous star's target, 1 at this one's
  // The percentage that is reported to the platform, which knows only the first star.
  float GetAchievementCompitionPercentage() const { return m_Claimed[0] ? 100 : GetCompletionRatio() * 100; }

  bool HasClaimedAllStars() const { return m_Claimed.back(); }
  bool IsWaitingToClaimStar() const { return !HasClaimedAllStars() && GetCount() >= GetTarget(); }
  int Claim();  // pays one star and returns its number, 1 to 3; -1 when none is waiting

  void OnStatUpdated() { m_NeedsReporting = true; }  // for one of its own statistics

  void Serialize(Json& object) const;
  void DeSerialize(const Json& token);

  std::string m_ID;
  std::vector<std::string> m_StatIDs;
  std::string m_AppleID, m_GoogleID, m_AmazonID;
  bool m_NeedsReporting = true;
  std::array<int, kStars> m_Counts{}, m_Rewards{};
  std::array<bool, kStars> m_Claimed{};

 private:
  size_t GetNextStar() const;  // its index; kStars when all are claimed
};
