#pragma once
#include "engine/base/Maths.h"

// The shadow that a group drops. All zero is none.
struct SVGGroupShadow {
  int m_DropShadow = 0;
  float m_ShadowOpacity = 0, m_ShadowDistance = 0, m_ShadowAngle = 0;
  Vector3 m_ShadowOffset{0};

  bool operator==(const SVGGroupShadow&) const = default;
  bool IsNull() const { return *this == SVGGroupShadow(); }
};
