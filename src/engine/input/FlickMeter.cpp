#include "engine/input/FlickMeter.h"

#include <cmath>

void FlickMeter::Press() {
  m_start = m_position;
  m_speed = m_earlier = Vector2(0);
}

void FlickMeter::EndReading(float seconds) {
  m_earlier = m_speed;
  m_speed = (m_position - m_start) / seconds;
  m_start = m_position;
}

Vector2 FlickMeter::Lift(float seconds) const {
  constexpr float kShortestRest = .1f;  // seconds
  Vector2 speed = (m_position - m_start) / seconds, before = m_speed;
  // A finger that lifts right after a reading has not moved since, but has not rested either.
  if (speed == Vector2(0) && seconds < kShortestRest) speed = m_speed, before = m_earlier;
  for (int axis = 0; axis < 2; axis++)
    if (speed[axis] * before[axis] > 0 && std::abs(before[axis]) > std::abs(speed[axis])) speed[axis] = before[axis];
  return speed;
}
