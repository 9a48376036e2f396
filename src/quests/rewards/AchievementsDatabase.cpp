#include "quests/rewards/AchievementsDatabase.h"

#include <algorithm>

#include "core/framework/data/SaveGameFormat.h"
#include "core/framework/debug/Debug.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "engine/files/Json.h"

void AchievementsDatabase::ParseRow(const CSVRow& entry) {
  if (const std::string& id = entry.GetString("INTERNAL_ID"); m_AchievementsById.contains(id)) {
    Kiv::Debug::LogError("The achievement ", id, " is listed twice");
    return;
  }
  AchievementData& achievement = m_Achievments.emplace_back(entry);
  m_AchievementsById[achievement.m_ID] = &achievement;
  for (const std::string& statID : achievement.m_StatIDs) m_AchievementsByStat.emplace(statID, &achievement);
}

int AchievementsDatabase::CountWaitingToClaim() const {
  return int(std::ranges::count_if(m_Achievments, &AchievementData::IsWaitingToClaimStar));
}

void AchievementsDatabase::OnStatUpdated(std::string_view statID) {
  for (auto [entry, end] = m_AchievementsByStat.equal_range(statID); entry != end; ++entry)
    entry->second->OnStatUpdated();
}

void AchievementsDatabase::Serialize(Json& object) const {
  Json all = m_SavedStars;
  for (const AchievementData& achievement : m_Achievments) {
    Json stars = Json::Object();
    achievement.Serialize(stars);
    all.Set(achievement.m_ID, std::move(stars));
  }
  object.Set(SaveGameFormat::GetOptimisedID("aData"), std::move(all));
}

void AchievementsDatabase::DeSerialize(const Json& token) {
  const Json& all = SaveGameFormat::GetProperty(token, "aData");
  if (all.IsObject()) m_SavedStars = all;
  for (AchievementData& achievement : m_Achievments) achievement.DeSerialize(all[achievement.m_ID]);
  EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_ACHIEVEMENS_LOADED);
}
