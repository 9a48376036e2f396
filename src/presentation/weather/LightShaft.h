#pragma once
#include "engine/drawing/Renderer.h"

// A beam of sunlight that falls through the clouds here and there, while the weather suits it. Fades in, stands for a
// while, fades out, and comes back at another place.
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
  float m_Speed = .3f;            // radians a second
  float m_OffSpeedIncrease = 1;   // more while it is dark
  float m_Timer = 0, m_Fade = 0;  // a sine of time: seen while it is above 0
  bool m_Visible = false;
};
