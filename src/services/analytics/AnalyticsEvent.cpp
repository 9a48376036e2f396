#include "services/analytics/AnalyticsEvent.h"

// STAND-IN: neutral answers until this class is built.
void AnalyticsEvent::SetParameter(const char*, Value) {}
void AnalyticsEvent::AddResources(const ResourceBundle&) {}
Analytics& Analytics::Instance() {
  static Analytics instance;
  return instance;
}
