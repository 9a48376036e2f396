#pragma once
#include "engine/ground/Colliders.h"

// A collider for picking. Rays hit the visible models of its object and its descendants, even parts outside its box. A
// ray that crosses the box but misses the models counts as a hit at the box's base, so a thin torch is easy to tap, yet
// the space above a roof does not steal taps from the house behind. Vertical queries use the box.
class ModelCollider : public BoxCollider {
 public:
  static void Describe(ComponentFields<ModelCollider>& fields);  // the same fields as BoxCollider
  void OnStart() override;
  bool Intersects(const Ray& ray, Hit& hit) const override;
  void GetBounds(Vector3& low, Vector3& high) const override;

 private:
  float m_reach = 0;  // how far its models extend from the object's position
};
