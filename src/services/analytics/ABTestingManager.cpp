#include "services/analytics/ABTestingManager.h"

// STAND-IN: neutral answers until this class is built.
static bool s_abTestingExists = false;
ABTestingManager& ABTestingManager::Instance() {
  static ABTestingManager instance;
  s_abTestingExists = true;
  return instance;
}
bool ABTestingManager::IsInstanced() { return s_abTestingExists; }
std::optional<std::string> ABTestingManager::GetSettingOverride(std::string_view) const { return std::nullopt; }
