#pragma once
#include <map>
#include <string>
#include <variant>

class ResourceBundle;

// Something that happened, with named values. Events are built and dropped: nothing leaves the machine.
class AnalyticsEvent {
 public:
  using Value = std::variant<bool, int, float, std::string>;
  explicit AnalyticsEvent(const char* eventId) : m_id(eventId) {}
  void SetParameter(const char* key, Value value);
  void AddResources(const ResourceBundle& bundle);

 private:
  const char* m_id;
};

class Analytics {
 public:
  static Analytics& Instance();
  void InitAnalyticsService() {}
  void RecordEvent(const AnalyticsEvent&) {}
};
