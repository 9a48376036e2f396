#pragma once
#include "economy/PeopleManager.h"
#include "engine/files/Json.h"

class Building;

// The progress of a job, in seconds of game time. It starts when the first worker arrives at the building. It pauses
// while the building is destroyed, and from a call to the fire until the workers have walked back. Time away from the
// game is added in the first step afterwards.
class WorkClock {
 public:
  // A new job, for which nobody has arrived yet. `penalty`: the share by which a damaged building takes longer.
  void Start(int seconds, float penalty);
  void Step(const Building& building, const PeopleManager::People& workers);

  void Finish() { m_TimeElapsed = m_TimeToComplete; }
  bool IsOver() const { return m_TimeElapsed >= m_TimeToComplete; }
  int GetTimeLeft() const { return m_TimeToComplete - m_TimeElapsed; }  // below 0 once it is over
  float GetRatio() const;                                               // 0 to 1

  // A saved job; one without a stamp, as in worlds that are written by hand, goes on from now.
  void Restore(const Json& duration, const Json& elapsed, const Json& updated);

  int m_TimeToComplete = 0, m_TimeElapsed = 0;
  int64_t m_TimeLastUpdated = 0;
  bool m_AWorkerHasArrived = true;
};
