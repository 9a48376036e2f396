#pragma once
#include "engine/objects/ComponentTypes.h"

// A fire, torch or lantern that lights what is near: people, walls and the ground. The four nearest to the middle of
// the picture count; by day only the nearest, and weakly.
class Lamp : public Component {
 public:
  static void Describe(ComponentFields<Lamp>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  float m_Radius = 3.6f;              // units; no light beyond
  Vector3 m_Light{1.5f, .80f, .30f};  // linear, 1 is full
};

// The sun. Its light is the atmosphere's, times this; lightning makes it flash. Without one the sun shines all the
// same.
class SunLight : public Component {
 public:
  static void Describe(ComponentFields<SunLight>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  float m_Intensity = 1;  // may go above 1
};
