#pragma once
#include "engine/drawing/Renderer.h"

// Lets the texture of its object flow: straight on, or in a circle.
class ScrollingWater : public Component {
 public:
  static void Describe(ComponentFields<ScrollingWater>& fields);
  void OnStart() override;
  void OnStep() override;

  Vector2 m_FlowDir{0, 1};  // textures a second; for a circle, where it begins
  bool m_CircularFlow = false;
  float m_Speed = 1;  // times the flow; for a circle, degrees a second

 private:
  Vector2 m_Offset{0};
  Ref<Renderer> m_Renderer;
};
