#include "quests/types/QuestTypeTutorial.h"

#include <cmath>

#include "engine/base/Random.h"
#include "services/analytics/AnalyticsEvent.h"

float QuestTypeTutorial::GetFuzzyFloat(float value, float percentage) {
  const float spread = std::abs(value * percentage);
  return Random::Range(value - spread, value + spread);
}

Vector3 QuestTypeTutorial::GetWaitingPosition(size_t number, size_t count) {
  constexpr float kRingRadius = 5;  // units
  return kCampSite + fromEuler(0, 360.f / float(count) * float(number), 0) * Vector3(0, 0, kRingRadius);
}

void QuestTypeTutorial::SendStepCompleteAnalytic(std::string_view stepID) const {
  AnalyticsEvent event("questComplete");
  event.SetParameter("questID", m_Data->m_Id + "_" + std::string(stepID));
  Analytics::Instance().RecordEvent(event);
}
