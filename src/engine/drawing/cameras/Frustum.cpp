#include "engine/drawing/cameras/Frustum.h"

Frustum::Frustum(const Matrix4& viewProjection) {
  const Matrix4 rows = glm::transpose(viewProjection);
  const Vector4 planes[] = {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1], rows[3] - rows[1],
                            rows[3] + rows[2]};
  for (int i = 0; i < 5; i++) m_planes[i] = planes[i] / std::max(glm::length(Vector3(planes[i])), 1e-9f);
}
