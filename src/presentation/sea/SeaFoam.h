#pragma once
#include "engine/objects/SceneObject.h"

// Foam that comes and goes: its object stretches along its own x axis and shrinks to nothing, then comes back turned.
class SeaFoam : public Component {
 public:
  static void Describe(ComponentFields<SeaFoam>& fields);
  void OnStart() override;
  void OnStep() override;

  float m_StartInterp = 1;  // share of its full length

 private:
  float m_Interp = 1, m_Direction = 1;  // m_Direction is the change per second
  Vector3 m_DefaultScale{1};
};
