#pragma once
#include "engine/drawing/Renderer.h"

// Scrolls its object's texture in a straight line or in a circle.
class ScrollingWater : public Component {
 public:
  static void Describe(ComponentFields<ScrollingWater>& fields);
  void OnStart() override;
  void OnStep() override;

  Vector2 m_FlowDir{0, 1};  // UV units per second; for a circle, the initial direction
  bool m_CircularFlow = false;
  float m_Speed = 1;  // flow multiplier; for a circle, degrees per second

 private:
  Vector2 m_Offset{0};
  Ref<Renderer> m_Renderer;
};
