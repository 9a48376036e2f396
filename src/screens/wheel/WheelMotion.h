#pragma once
#include <optional>

// How the prize wheel turns onto a prize that was chosen beforehand. Positions are counted in wedges: at position i
// the pointer is over the middle of prize i, and a spin starts several turns below zero.
struct WheelMotion {
  // Slows down toward the won wedge, passes it a little and settles back. True when it has come to rest.
  bool Advance(float delta);

  int GetPointerWedge() const;
  bool IsFast() const;  // more than three wedges a second pass the pointer
  float GetWheelDegrees() const;
  // How far a peg is pushing the pointer aside, from 0 to 1; nothing while the pointer hangs free.
  std::optional<float> GetPointerDeflection() const;

  float m_CurrentSegment = 0, m_WonSegment = 0;
  bool m_Overshoot = false;  // it has passed the won wedge and is on its way back
};
