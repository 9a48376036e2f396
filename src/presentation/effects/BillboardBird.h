#pragma once
#include "presentation/effects/BillboardObject.h"

// A startled bird. It flies up and straight ahead, and is destroyed after leaving the screen.
class BillboardBird : public BillboardObject {
 public:
  static void Describe(ComponentFields<BillboardBird>& fields);
  void OnStart() override;
  void OnStep() override;

 private:
  void Fly();
  bool HasLeft();

  float m_Speed = 4;  // units per second
  float m_Bearing = 0;
  Vector3 m_Direction{0};
  float m_DespawnTimer = 1;  // seconds that it may stay off-screen
  float m_Scale = .01f;
};
