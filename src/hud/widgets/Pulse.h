#pragma once
#include <algorithm>

// A value that runs from 0 to 1 and back, for buttons and cards that pulse to attract attention.
class Pulse {
 public:
  void Step(float delta) {
    if (m_PulseRatio >= 1) m_PulseDirection = -1;
    if (m_PulseRatio <= 0) m_PulseDirection = 1;
    m_PulseRatio = std::clamp(m_PulseRatio + delta * m_PulseScalePerSec * m_PulseDirection, 0.f, 1.f);
  }
  float GetRatio() const { return m_PulseRatio; }

 private:
  static constexpr float m_PulseScalePerSec = .75f;
  float m_PulseDirection = 1, m_PulseRatio = 0;
};
