#pragma once
#include "engine/ground/Colliders.h"

// A body for fingers: rays meet the models of its object and those below it where the eye sees them, also where a crown
// or a buoy lies outside its box. A ray that passes through the box and misses them counts as meeting it down at its
// foot. So a thin torch is easy to hit, and yet the air over a roof takes no touch from the house behind it. Straight
// down it is its box.
class ModelCollider : public BoxCollider {
 public:
  static void Describe(ComponentFields<ModelCollider>& fields);  // as a box
  void OnStart() override;
  bool Meets(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;

 private:
  float m_reach = 0;  // of its models, from its object's place
};
