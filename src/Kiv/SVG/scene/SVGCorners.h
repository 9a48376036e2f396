#pragma once
#include <cmath>

#include "engine/base/Maths.h"

// The corners of a picture that is cut into parts: how large they are in the scene, and on the picture.
class SVGCorners {
 public:
  Vector2 GetCornerSize() const { return m_CornerSize; }
  void SetCornerSize(Vector2 size) { m_CornerSize = {std::abs(size.x), size.y}; }
  // Only kept: a panel's picture is always cut into thirds.
  Vector2 GetCornerTexCoord() const { return m_CornerTexCoord; }
  void SetCornerTexCoord(Vector2 topLeft) { m_CornerTexCoord = {std::abs(topLeft.x), topLeft.y}; }

 private:
  Vector2 m_CornerTexCoord{.33f}, m_CornerSize{0};
};
