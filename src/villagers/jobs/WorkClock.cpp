#include "villagers/jobs/WorkClock.h"

#include <algorithm>
#include <cmath>

#include "core/framework/time/GameClock.h"
#include "economy/PeopleManager.h"
#include "world/Building.h"
#include "world/CampFire.h"

void WorkClock::Start(int seconds, float penalty) {
  m_TimeToComplete = seconds + toInt(std::nearbyint(float(seconds) * penalty));
  m_TimeElapsed = 0;
  m_TimeLastUpdated = GameClock::GetGameTime();
  m_AWorkerHasArrived = false;
}

void WorkClock::Restore(const Json& duration, const Json& elapsed, const Json& updated) {
  m_TimeToComplete = std::max(duration.AsInt(), 0);
  m_TimeElapsed = std::max(elapsed.AsInt(), 0);
  m_TimeLastUpdated = std::max<int64_t>(updated.AsInt64(GameClock::GetGameTime()), 0);
}

void WorkClock::Step(const Building& building, const PeopleManager::People& workers) {
  const int64_t passed = GameClock::GetSecondsSince(m_TimeLastUpdated);
  const bool wasAway = GameClock::WasAwaySince(m_TimeLastUpdated);
  m_TimeLastUpdated = GameClock::GetGameTime();
  if (wasAway)
    m_AWorkerHasArrived = true;
  else if (CampFire::IsGathering())
    m_AWorkerHasArrived = false;
  else if (!m_AWorkerHasArrived)
    m_AWorkerHasArrived =
        std::any_of(workers.begin(), workers.end(), [](const auto& worker) { return worker->IsAtAllocatedBuilding(); });
  const bool isProducing = wasAway ? !building.IsDestroyed() : building.IsProductionEnabled();
  if (m_AWorkerHasArrived && isProducing) m_TimeElapsed = toInt(double(m_TimeElapsed) + double(passed));
}

float WorkClock::GetRatio() const {
  return m_TimeToComplete > 0 ? clamp01(float(m_TimeElapsed) / float(m_TimeToComplete)) : 1;
}
