#pragma once
#include <exception>
#include <map>
#include <optional>
#include <string>
#include <string_view>

#include "core/framework/Singleton.h"

// Settings that a test group of players gets in place of the table's values. The boot waits for the fetch before it
// reads the settings. No source of overrides is connected, so the fetch ends at once and finds none.
class ABTestingManager : public Singleton<ABTestingManager> {
 public:
  enum FetchSate { eIdle = 0, eInProgress = 1 };

  void FetchABTest() {}
  FetchSate GetCurrentState() const { return m_FetchState; }
  std::optional<std::string> GetSettingOverride(std::string_view id) const;  // ignores case

  // The two ways in which one request of a fetch can end.
  void EngagementReturned();
  void OnError(const std::exception& exception);

 private:
  friend Singleton;
  ABTestingManager() = default;

  std::map<std::string, std::string> m_SettingOverrides;  // by lower-case key
  int m_EngagementsPending = 0;
  FetchSate m_FetchState = eIdle;
};
