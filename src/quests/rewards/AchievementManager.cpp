#include "quests/rewards/AchievementManager.h"

#include <utility>

#include "core/framework/debug/Debug.h"
#include "core/framework/debug/DebugMenu.h"
#include "core/framework/events/EventManager.h"
#include "core/framework/events/GameEvents.h"
#include "quests/rewards/AchievementsDatabase.h"
#include "services/platform/MobilePlatform.h"

static PlatformAchievements& achievementService() { return *OutsideServices::Get().achievements; }
static bool hasGamesService() { return MobilePlatform::GetCurrentVendor() == MobilePlatform::eGoogle; }

AchievementManager::AchievementManager() {
  const auto addReport = [this](const char* title, float percent) {
    Kiv::DebugMenu::Instance().AddDebugMenuItem("ONLINE/ACHIEVEMENTS", title,
                                                [this, percent] { ReportProgress("kestrow_WATER_CARRIER", percent); });
  };
  addReport("WATER_CARRIER 001%", 1);
  addReport("WATER_CARRIER 100%", 100);
  EventManager::Instance().RegisterForEvent({this, &AchievementManager::OnStatUpdated},
                                            GameEvents::GAME_EVENT_STAT_UPDATED);
}

// ---- signing in ----

void AchievementManager::Authenticate() {
  if (!hasGamesService()) return;
  achievementService().Activate(/*debugLogging=*/false);
  achievementService().SignIn([this](bool success) { ProcessAuthentication(success); });
}

void AchievementManager::ProcessAuthentication(bool success) {
  if (!success) return Kiv::Debug::Log("Achievements failed to authenticate");
  m_UserIsAuthenticated = true;
  Kiv::Debug::Log("Authenticated, checking achievements");
  achievementService().Load(ProcessLoadedAchievements);
}

void AchievementManager::ProcessLoadedAchievements(const std::vector<PlatformAchievements::Progress>& achievements) {
  if (achievements.empty()) return Kiv::Debug::Log("No achievements recorded");
  Kiv::Debug::Log("Got ", achievements.size(), " achievements");
  for (const auto& [id, percent, lastReported] : achievements)
    Kiv::Debug::Log(id, ": ", percent, "% (", lastReported, ")");
}

// ---- reporting ----

void AchievementManager::OnStatUpdated(const EventData& data) {
  m_IsWaitingToReportProgress = true;
  AchievementsDatabase::Instance().OnStatUpdated(eventText(data));
}

void AchievementManager::ReportProgressIfRequired() {
  if (!std::exchange(m_IsWaitingToReportProgress, false)) return;
  bool hasHandledAny = false;
  for (AchievementData& achievement : AchievementsDatabase::Instance().GetAchievements()) {
    if (!std::exchange(achievement.m_NeedsReporting, false)) continue;
    hasHandledAny = true;
    if (m_UserIsAuthenticated)
      ReportProgress(achievement.GetPlatformID(), achievement.GetAchievementCompitionPercentage());
  }
  if (hasHandledAny) EventManager::Instance().TriggerEvent(GameEvents::GAME_EVENT_ACHIEVEMENT_REPORTED);
}

void AchievementManager::ReportProgress(const std::string& name, float totalProgress) {
  if (!m_UserIsAuthenticated) return Kiv::Debug::Log("ReportProgress not possible. User is not authenticated");
  if (hasGamesService() && totalProgress < 100) totalProgress = 0;  // that service only receives unlocks
  Kiv::Debug::Log("ReportProgress: ", name, " ", totalProgress);
  achievementService().Report(name, double(totalProgress), [](bool success) {
    Kiv::Debug::Log(success ? "Successfully reported achievement progress" : "Failed to report achievement");
  });
}
