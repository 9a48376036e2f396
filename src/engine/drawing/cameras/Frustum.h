#pragma once
#include "engine/base/Maths.h"

// What a camera, or the sun, can see.
class Frustum {
 public:
  explicit Frustum(const Matrix4& viewProjection);

  bool Sees(Vector3 middle, float radius) const {
    for (const Vector4& plane : m_planes)
      if (glm::dot(Vector3(plane), middle) + plane.w < -radius) return false;
    return true;
  }
  // A box round its middle, by half its sides.
  bool Sees(Vector3 middle, Vector3 half) const {
    for (const Vector4& plane : m_planes)
      if (glm::dot(Vector3(plane), middle) + plane.w < -glm::dot(glm::abs(Vector3(plane)), half)) return false;
    return true;
  }

 private:
  // Left, right, bottom, top and near. Things beyond the far one are few and cost little.
  Vector4 m_planes[5];
};
