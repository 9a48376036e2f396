#pragma once
#include <string>
#include <vector>

#include "core/framework/Singleton.h"
#include "core/framework/events/EventData.h"
#include "engine/services/OutsideServices.h"

// Reports the progress of achievements to the platform's service whenever their statistics change. Failures are only
// logged, and nothing is sent a second time.
class AchievementManager : public Singleton<AchievementManager>, public Referable {
 public:
  void Authenticate();  // does nothing for a vendor without a games service
  bool UserIsAuthenticated() const { return m_UserIsAuthenticated; }

  void ReportProgressIfRequired();                                    // once a frame
  void ReportProgress(const std::string& name, float totalProgress);  // a percentage

 private:
  friend Singleton;
  AchievementManager();
  void OnStatUpdated(const EventData& data);
  void ProcessAuthentication(bool success);
  static void ProcessLoadedAchievements(const std::vector<PlatformAchievements::Progress>& achievements);

  bool m_IsWaitingToReportProgress = true;
  bool m_UserIsAuthenticated = false;
};
