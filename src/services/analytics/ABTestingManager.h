#pragma once
#include <optional>
#include <string>
#include <string_view>

// Settings that a test group of players gets instead of the usual ones.
class ABTestingManager {
 public:
  enum State { eIdle = 0, eInProgress = 1 };
  static ABTestingManager& Instance();
  static bool IsInstanced();
  void FetchABTest() {}
  State GetCurrentState() const { return eIdle; }
  std::optional<std::string> GetSettingOverride(std::string_view id) const;
};
