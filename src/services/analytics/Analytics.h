#pragma once
#include <functional>
#include <string>
#include <utility>

#include "core/framework/Singleton.h"
#include "core/framework/config/Deployment.h"

class AnalyticsEvent;

// Takes the game's analytics events and drops them: none reaches a service, a file or the log.
class Analytics : public Singleton<Analytics> {
 public:
  using Observer = std::function<void(const AnalyticsEvent&)>;

  void InitService() {}
  void RecordEvent(const AnalyticsEvent& event) {
    if (m_Observer) m_Observer(event);
  }
  void RecordServiceEvent(const AnalyticsEvent& /*event*/) {}

  void SetObserver(Observer observer) { m_Observer = std::move(observer); }  // lets a test see the events

 private:
  friend Singleton;
  Analytics() = default;

  std::string m_EnvironmentKey = Deployment::Get().analyticsEnvironmentKey;
  std::string m_CollectAddress = Deployment::Get().analyticsCollectAddress;
  std::string m_EngageAddress = Deployment::Get().analyticsEngageAddress;
  Observer m_Observer;
};
