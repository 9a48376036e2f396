#include "quests/rewards/DailyRewardsManager.h"

#include <algorithm>
#include <utility>

#include "core/shell/GameWorld.h"
#include "core/shell/PlayerProfile.h"
#include "economy/Economy.h"
#include "economy/SettingsDatabase.h"
#include "screens/Pages.h"
#include "screens/popups/MenuLayerScavengePopup.h"

void DailyRewardsManager::Update() {
  const GameWorld* world = GameWorld::GetInstance();
  if (!m_Deserialised || !world) return;
  if (world->IsFullyLoaded()) CheckForNewDay();
  if (!m_TodaysRewardAvailable || !PlayerProfile::Instance().IsSafeToShowPopup()) return;
  if (DailyRewardDatabase::Instance().GetDataForDay(m_RewardDay))
    showPopup(Popup::DailyRewards);
  else
    m_TodaysRewardAvailable = false;
}

// A day is used up even when the player's level is too low for a gift, and a clock that was set back gives nothing. A
// gift that is being shown belongs to its own day, so the next day begins when that gift has gone.
void DailyRewardsManager::CheckForNewDay() {
  if (isPopupShown(Popup::DailyRewards)) return;
  const int today = PlayerProfile::Instance().GetGameDay();
  const int64_t gap = int64_t(today) - std::exchange(m_GameDayOfLastUpdate, today);
  if (gap < 1) return;
  if (Economy::Instance().XpLevelTruncated() < SettingsDatabase::Instance().GetIntSetting("DAILY_REWARD_MIN_XP_LEVEL"))
    return;

  if (!m_CratesSpawnedThisSession) m_SmallCrateAvailable = m_LargeCrateAvailable = false;
  if (m_RewardDay < 0)
    m_RewardDay = 0;
  else
    m_RewardDay = gap == 1 ? m_RewardDay + 1 : 1;
  m_TodaysRewardAvailable = m_RewardDay > 0;
}

// The first day on which the player's level allows gifts only starts the count.
bool DailyRewardsManager::WillRewardBeAvailable(int64_t gameDay) const {
  return m_TodaysRewardAvailable || (m_RewardDay >= 0 && gameDay > m_GameDayOfLastUpdate);
}

void DailyRewardsManager::OnDailyRewardSeen() {
  m_TodaysRewardAvailable = false;
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();
}

void DailyRewardsManager::OnClaimDailyReward(const DailyRewardData& data, bool advertReward) {
  const bool isCrateDay = data.m_Crate != DailyRewardDatabase::eNone, givesBoth = isCrateDay && advertReward;
  m_SmallCrateAvailable = givesBoth || data.m_Crate == DailyRewardDatabase::eSmallCrate;
  m_LargeCrateAvailable = givesBoth || data.m_Crate == DailyRewardDatabase::eLargeCrate;
  if (isCrateDay) m_CratesSpawnedThisSession = true;
}

void DailyRewardsManager::ClaimCrate(RewardCrate::CrateType crate) {
  const bool isLarge = crate == RewardCrate::eRewardLarge;
  if (!std::exchange(isLarge ? m_LargeCrateAvailable : m_SmallCrateAvailable, false)) return;
  const DailyRewardDatabase& table = DailyRewardDatabase::Instance();
  const auto row = isLarge ? table.GetLargeCrate(m_LargeCratesClaimed++) : table.GetSmallCrate(m_SmallCratesClaimed++);
  if (!row) return;

  ResourceBundle contents;
  contents.m_Coins = row->GetCoins();
  contents.m_Premium = row->GetPremium();
  if (!row->m_Item1.empty()) contents.SetResource(row->m_Item1, row->m_Item1Amount);
  MenuLayerScavengePopup::SetData(contents);
}

void DailyRewardsManager::Serialize(Json& object) const {
  object.Set("RewardDay", m_RewardDay);
  object.Set("LastUpdate", m_GameDayOfLastUpdate);
  object.Set("TAvail", m_TodaysRewardAvailable);
  object.Set("SmCrClaimed", m_SmallCratesClaimed);
  object.Set("LgCrClaimed", m_LargeCratesClaimed);
  object.Set("SmCrAvail", m_SmallCrateAvailable);
  object.Set("LgCrAvail", m_LargeCrateAvailable);
}

void DailyRewardsManager::DeSerialize(const Json& token) {
  constexpr int kLargestCount = 1'000'000;  // keeps the counters of a damaged save from overflowing
  m_RewardDay = std::clamp(token["RewardDay"].AsInt(m_RewardDay), -1, kLargestCount);
  m_GameDayOfLastUpdate = token["LastUpdate"].AsInt(m_GameDayOfLastUpdate);
  m_TodaysRewardAvailable = token["TAvail"].AsBool(m_TodaysRewardAvailable);
  m_SmallCratesClaimed = std::clamp(token["SmCrClaimed"].AsInt(m_SmallCratesClaimed), 0, kLargestCount);
  m_LargeCratesClaimed = std::clamp(token["LgCrClaimed"].AsInt(m_LargeCratesClaimed), 0, kLargestCount);
  m_SmallCrateAvailable = token["SmCrAvail"].AsBool(m_SmallCrateAvailable);
  m_LargeCrateAvailable = token["LgCrAvail"].AsBool(m_LargeCrateAvailable);
  m_CratesSpawnedThisSession = false;
  m_Deserialised = true;
}
