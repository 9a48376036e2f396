#pragma once
#include <atomic>
#include <optional>
#include <string>

#include "engine/objects/Component.h"
#include "engine/services/OutsideServices.h"

namespace Portun::Services {

// Starts the service for push messages and usage statistics. The service collects statistics only while the player's
// profile allows it.
class PushAnalyticsManager : public Component {
 public:
  void Initialize();
  void OnStep() override;

  static bool IsServicePresent();  // whether this build has the service at all
  static void LogEvent(const std::string& name, const PushService::Parameters& parameters = {});

 private:
  static void OnDependenciesChecked(const std::string& problem);  // on any thread
  static void InitializeMessaging();

  static inline std::atomic<bool> isServiceReady = false;
  std::optional<bool> m_IsCollecting;  // what the service was last told
};

}  // namespace Portun::Services
