#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <variant>
#include <vector>

#include "services/analytics/Analytics.h"

class ResourceBundle;

// Something that the player did, with named values. Every event also carries the player's level, wallet, store and
// population at the moment it was built.
//
//   AnalyticsEvent event("itemDiscarded");
//   event.SetParameter("itemName", id);
//   Analytics::Instance().RecordEvent(event);
class AnalyticsEvent {
 public:
  using Value = std::variant<bool, int, float, std::string>;
  using Parameters = std::vector<std::pair<std::string, Value>>;  // in the order in which they were first set

  explicit AnalyticsEvent(std::string_view eventId);
  void SetParameter(std::string_view key, Value value);
  // Sets "resource1Name", "resource1Amount" and so on. Coins, pearls and people are not included.
  void AddResources(const ResourceBundle& bundle);

  const std::string& GetEventID() const { return m_EventID; }
  const Parameters& GetParams() const { return m_Params; }
  const Value* FindParameter(std::string_view key) const;  // null when it is not set
  void EraseParams() { m_Params.clear(); }

 private:
  void AddPlayerState();

  std::string m_EventID;
  Parameters m_Params;
};
