#include "services/analytics/ABTestingManager.h"

#include "core/framework/debug/Debug.h"
#include "engine/base/Text.h"

std::optional<std::string> ABTestingManager::GetSettingOverride(std::string_view id) const {
  const auto found = m_SettingOverrides.find(toLower(id));
  if (found == m_SettingOverrides.end()) return std::nullopt;
  return found->second;
}

void ABTestingManager::EngagementReturned() {
  if (--m_EngagementsPending <= 0) m_FetchState = eIdle;
}

void ABTestingManager::OnError(const std::exception& exception) {
  Kiv::Debug::LogError("ABTestingManager: Engage reported an exception: ", exception.what());
  EngagementReturned();
}
