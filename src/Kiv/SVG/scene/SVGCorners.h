#pragma once
#include <cmath>

#include "engine/base/Maths.h"

// The corner sizes of a sliced image, in scene units and in texture coordinates.
class SVGCorners {
 public:
  Vector2 GetCornerSize() const { return m_CornerSize; }
  void SetCornerSize(Vector2 size) { m_CornerSize = {std::abs(size.x), size.y}; }
  // Stored but unused: a panel's texture is always sliced into thirds.
  Vector2 GetCornerTexCoord() const { return m_CornerTexCoord; }
  void SetCornerTexCoord(Vector2 topLeft) { m_CornerTexCoord = {std::abs(topLeft.x), topLeft.y}; }

 private:
  Vector2 m_CornerTexCoord{.33f}, m_CornerSize{0};
};
