#pragma once
#include "engine/base/Maths.h"

// The view frustum of a camera or of the sun, for culling.
class Frustum {
 public:
  explicit Frustum(const Matrix4& viewProjection);

  bool Sees(Vector3 middle, float radius) const {
    for (const Vector4& plane : m_planes)
      if (glm::dot(Vector3(plane), middle) + plane.w < -radius) return false;
    return true;
  }
  // Tests an axis-aligned box, given by its centre and half extents.
  bool Sees(Vector3 middle, Vector3 half) const {
    for (const Vector4& plane : m_planes)
      if (glm::dot(Vector3(plane), middle) + plane.w < -glm::dot(glm::abs(Vector3(plane)), half)) return false;
    return true;
  }

 private:
  // Left, right, bottom, top and near. The far plane is not tested because it would cull very little.
  Vector4 m_planes[5];
};
