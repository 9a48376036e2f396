#pragma once
#include "engine/base/Maths.h"

// The plane dot(normal, p) + distance = 0. The default is the horizontal plane through the origin.
struct Plane {
  Vector3 normal = kUp;  // of length 1
  float distance = 0;

  // Intersects the ray's infinite line with the plane. A parallel ray gives its own origin.
  Vector3 Intersect(const Ray& ray) const {
    const float slope = glm::dot(normal, ray.direction);
    return ray.At(slope == 0 ? 0 : -(glm::dot(normal, ray.origin) + distance) / slope);
  }
  // Projects a vector onto the plane.
  Vector3 Project(Vector3 v) const { return v - normal * glm::dot(normal, v); }
};
