#pragma once
#include "engine/drawing/Renderer.h"

// A light shaft that appears in suitable weather. It fades in, stays a while, fades out and reappears elsewhere.
class LightShaft : public Component {
 public:
  static void Describe(ComponentFields<LightShaft>& fields);
  void OnStart() override;
  void OnStep() override;

  void BypassFrustrumCull();  // it is drawn wherever the camera looks

 private:
  void Appear();
  static std::shared_ptr<Mesh> MakeShaft();

  Ref<MeshRenderer> m_Renderer;
  float m_Speed = .3f;            // radians per second
  float m_OffSpeedIncrease = 1;   // added while it is invisible
  float m_Timer = 0, m_Fade = 0;  // visible while the sine of the timer is positive
  bool m_Visible = false;
};
