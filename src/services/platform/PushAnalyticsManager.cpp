#include "services/platform/PushAnalyticsManager.h"

#include <exception>

#include "core/framework/debug/Debug.h"
#include "core/shell/Game.h"
#include "core/shell/PlayerProfile.h"

namespace Portun::Services {

using Kiv::Debug;

static constexpr const char* kLogTag = "[PushAnalyticsManager] ";

static PushService& pushService() { return *OutsideServices::Get().push; }

bool PushAnalyticsManager::IsServicePresent() { return pushService().IsPresent(); }

void PushAnalyticsManager::Initialize() {
  Debug::Log(kLogTag, "Initializing");
  isServiceReady = false;
  if (IsServicePresent()) pushService().CheckDependencies(OnDependenciesChecked);
}

void PushAnalyticsManager::OnDependenciesChecked(const std::string& problem) {
  if (!problem.empty()) {
    Debug::LogError(kLogTag, "Could not resolve the service's dependencies: ", problem);
    return;
  }
  InitializeMessaging();
  isServiceReady = true;
}

void PushAnalyticsManager::InitializeMessaging() {
  Debug::Log(kLogTag, "Starting messaging");
  pushService().StartMessaging(
      {.tokenReceived = [](const std::string&) { Debug::Log(kLogTag, "Received a registration token"); },
       .messageReceived = [](const std::string& sender) { Debug::Log(kLogTag, "Received a message from ", sender); }});
}

// The service may be ready before the profile is read, when the opt-in still has its default value.
void PushAnalyticsManager::OnStep() {
  if (!isServiceReady || !Game::IsInstanced() || !Game::Instance()->IsProfileLoaded()) return;
  const bool isAllowed = PlayerProfile::Instance().GetAnalyticsEnabled();
  if (m_IsCollecting == isAllowed) return;
  m_IsCollecting = isAllowed;
  pushService().SetCollectionEnabled(isAllowed);
}

void PushAnalyticsManager::LogEvent(const std::string& name, const PushService::Parameters& parameters) {
  Debug::Log(kLogTag, "Logging ", name);
  try {
    pushService().LogEvent(name, parameters);
  } catch (const std::exception& exception) {
    Debug::LogError(kLogTag, "Could not log ", name, ": ", exception.what());
  }
}

}  // namespace Portun::Services
