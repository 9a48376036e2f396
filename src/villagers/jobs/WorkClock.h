#pragma once
#include "economy/Person.h"
#include "engine/files/Json.h"

class Building;

// The progress of a job in seconds of game time. The clock starts when the first worker arrives at the building. It
// pauses while the building is destroyed, and from a gathering at the camp fire until a worker is back. The first step
// after the player was away adds all the time that has passed, even if a gathering was on.
class WorkClock {
 public:
  // `penalty` is the fraction by which a damaged building prolongs the job.
  void Start(int seconds, float penalty);
  void Step(const Building& building, const People& workers);

  void Finish() { m_TimeElapsed = m_TimeToComplete; }
  bool IsOver() const { return m_TimeElapsed >= m_TimeToComplete; }
  int GetTimeLeft() const { return m_TimeToComplete - m_TimeElapsed; }  // negative once it is over
  float GetRatio() const;                                               // 0 to 1

  // Restores a saved job. Without `updated`, as in hand-written worlds, the time counts from now on.
  void Restore(const Json& duration, const Json& elapsed, const Json& updated);

  int m_TimeToComplete = 0, m_TimeElapsed = 0;
  int64_t m_TimeLastUpdated = 0;
  bool m_AWorkerHasArrived = true;
};
