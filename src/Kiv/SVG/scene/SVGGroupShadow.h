#pragma once
#include "engine/base/Maths.h"

// The drop shadow of a group. All values are zero when it has none.
struct SVGGroupShadow {
  int m_DropShadow = 0;
  float m_ShadowOpacity = 0, m_ShadowDistance = 0, m_ShadowAngle = 0;
  Vector3 m_ShadowOffset{0};

  bool operator==(const SVGGroupShadow&) const = default;
  bool IsNull() const { return *this == SVGGroupShadow(); }
};
