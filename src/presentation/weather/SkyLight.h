#pragma once
#include "engine/drawing/lighting/Lights.h"

// Drives the sun's intensity from the weather and from lightning flashes. It belongs on the sun's object.
class SkyLight : public Component {
 public:
  static SkyLight* GetInstance();  // null where there is none
  void OnStart() override;
  void OnStep() override;

  void TriggerLightning();

 private:
  Ref<SunLight> m_Light;
  float m_DefaultIntensity = 1, m_CurrentIntensity = 1, m_DesiredIntensity = 1;
  float m_Lightning = 0;  // added to the intensity
};
