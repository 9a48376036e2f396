#pragma once
#include "engine/base/Maths.h"

// Measures how fast a finger moves when it lifts.
//
// Events are read once before each drawing, and do not tell when in between they happened. So the speed is measured in
// real time from one reading to the next, and not from step to step. Because the finger lifts somewhere between two
// readings, the last movement is often only a part of what the finger would have covered in that time. The reading
// before it then gives the speed.
class FlickMeter {
 public:
  void Move(Vector2 position) { m_position = position; }
  void Press();                    // where it has moved
  void EndReading(float seconds);  // since the reading before
  // Returns the speed in pixels per second: 0 if the finger rested, and never against its last movement. The argument
  // is the time since the last reading.
  Vector2 Lift(float seconds) const;

 private:
  Vector2 m_position{0}, m_start{0};  // now and at the last reading
  Vector2 m_speed{0}, m_earlier{0};   // up to the last reading, and up to the one before
};
