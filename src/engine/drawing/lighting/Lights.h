#pragma once
#include "engine/objects/SceneObject.h"

// A point light, such as a fire, torch or lantern. PointLighting selects the lights that are on.
class PointLight : public Component {
 public:
  static void Describe(ComponentFields<PointLight>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  float m_Radius = 3.6f;              // units; no light beyond
  Vector3 m_Light{1.5f, .80f, .30f};  // linear colour; 1 is full intensity
};

// Scales the atmosphere's sunlight, for example during a lightning flash. Without this component the scale is 1.
class SunLight : public Component {
 public:
  static void Describe(ComponentFields<SunLight>& fields);
  void OnCreate() override;
  void OnDestroy() override;

  float m_Intensity = 1;  // may go above 1
};
