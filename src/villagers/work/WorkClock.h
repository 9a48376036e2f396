#pragma once
#include "economy/PeopleManager.h"
#include "engine/files/Json.h"

class Building;

// How far a job has come, in seconds of game time. It counts from the moment when the first of its villagers stands at
// the building, and rests while the building is destroyed or everybody is called to the fire; from there they have to
// walk back first. Time without the game counts at the first step after it.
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
