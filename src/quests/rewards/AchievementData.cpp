#include "quests/rewards/AchievementData.h"

#include <algorithm>
#include <climits>
#include <cmath>

#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "core/shell/GameWorld.h"
#include "economy/Economy.h"
#include "economy/StatsManager.h"
#include "engine/base/Text.h"
#include "services/analytics/AnalyticsEvent.h"
#include "services/audio/AudioManager.h"
#include "services/platform/MobilePlatform.h"

// Table columns and save keys begin with the star's number.
static std::string starKey(size_t star, const char* suffix) { return std::to_string(star + 1) + suffix; }

AchievementData::AchievementData(const CSVDatabase::CSVRow& row)
    : m_ID(row.GetString("INTERNAL_ID")),
      m_AppleID(row.GetString("APPLE_ID")),
      m_GoogleID(row.GetString("GOOGLE_ID")),
      m_AmazonID(row.GetString("AMAZON_ID")) {
  for (std::string_view id : split(row.GetString("STAT_ID"), ';'))
    if (!id.empty()) m_StatIDs.emplace_back(id);

  for (size_t star = 0; star < kStars; star++) {
    m_Counts[star] = row.GetInteger(starKey(star, "_STAR_TARGET"));
    m_Rewards[star] = row.GetInteger(starKey(star, "_STAR_PREMIUM"));
    if (m_Counts[star] <= 0 && m_Rewards[star] > 0)
      Kiv::Debug::LogError("Star ", star + 1, " of the achievement ", m_ID, " has a reward but no target");
  }
}

const std::string& AchievementData::GetPlatformID() const {
  const MobilePlatform::Vendor vendor = MobilePlatform::GetCurrentVendor();
  if (vendor == MobilePlatform::eGoogle) return m_GoogleID;
  return vendor == MobilePlatform::eAmazon ? m_AmazonID : m_AppleID;
}

size_t AchievementData::GetNextStar() const { return size_t(std::ranges::find(m_Claimed, false) - m_Claimed.begin()); }

int AchievementData::GetCount() const {
  double count = 0;
  for (const std::string& id : m_StatIDs) count += std::trunc(double(StatsManager::Instance().GetStat(id)));
  return int(std::clamp<double>(count, INT_MIN, INT_MAX));
}

float AchievementData::GetCompletionRatio() const {
  const size_t star = GetNextStar();
  const int64_t count = GetCount(), lower = star > 0 ? m_Counts[star - 1] : 0, upper = GetTarget();
  if (upper == lower) return count >= upper ? 1 : 0;
  return clamp01(float(count - lower) / float(upper - lower));
}

int AchievementData::Claim() {
  if (!IsWaitingToClaimStar()) return -1;
  const size_t star = GetNextStar();
  Economy& economy = Economy::Instance();
  economy.SetPremium(toInt(double(economy.Premium()) + m_Rewards[star]));
  m_Claimed[star] = true;
  StatsManager::Instance().AddToStat(StatsManager::StatID_AchievementClaimed, 1);
  if (GameWorld* world = GameWorld::GetInstance()) world->RequestAutoSave();

  AnalyticsEvent event("missionCompleted");
  event.SetParameter("questItemName", m_StatIDs.empty() ? std::string() : m_StatIDs.front());
  event.SetParameter("questItemAmount", m_Counts[star]);
  event.SetParameter("xpReward", 0);
  event.SetParameter("achievementName", m_ID);
  event.SetParameter("premiumReward", m_Rewards[star]);
  Analytics::Instance().RecordEvent(event);

  AudioManager::Instance().PlaySFX("SFX_PositiveLarge");
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_ACHIEVEMENT_CLAIMED);
  return int(star) + 1;
}

void AchievementData::Serialize(Json& object) const {
  for (size_t star = 0; star < kStars; star++) object.Set(starKey(star, "Claimed"), m_Claimed[star]);
}

void AchievementData::DeSerialize(const Json& token) {
  for (size_t star = 0; star < kStars; star++)
    m_Claimed[star] = token[starKey(star, "Claimed")].AsBool(m_Claimed[star]);
}
