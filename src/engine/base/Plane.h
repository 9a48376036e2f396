#pragma once
#include "engine/base/Maths.h"

// The points p with normal . p + distance = 0. Unless told otherwise, the level ground through the origin.
struct Plane {
  Vector3 normal = kUp;  // of length 1
  float distance = 0;

  // Where the line of a ray meets it, be that behind the ray's origin; the origin itself for a parallel one.
  Vector3 Meet(const Ray& ray) const {
    const float slope = glm::dot(normal, ray.direction);
    return ray.At(slope == 0 ? 0 : -(glm::dot(normal, ray.origin) + distance) / slope);
  }
  // The part of a way that runs along it.
  Vector3 Along(Vector3 way) const { return way - normal * glm::dot(normal, way); }
};
