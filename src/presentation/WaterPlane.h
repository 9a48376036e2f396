#pragma once
#include "engine/objects/ComponentTypes.h"

// The sea and its waves. The weather sets what they should be like.
class WaterPlane : public Component {
 public:
  static WaterPlane* GetInstance() { return nullptr; }  // null before the sea is there

  bool m_MovementEnabled = true;
  float m_DesiredWaveSpeedX = -2, m_DesiredWaveSpeedZ = -1;
  float m_DesiredWaveFreq = 2.3f, m_DesiredWaveFreq2 = 0.5f;  // along x and z, radians a unit
  float m_DesiredWaveHeight = 0.07f;
  float m_DesiredNormalBiasA = 0.12f, m_DesiredNormalBiasB = 1.6f, m_DesiredNormalBiasC = 0.1f,
        m_DesiredNormalBiasD = 0.3f;
};
