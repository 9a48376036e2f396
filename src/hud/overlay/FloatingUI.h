#pragma once
#include "Kiv/SVG/scene/SVGEntity.h"

// An indicator of the world overlay. While it is not in use its root is detached from the scene, so that it costs
// nothing to draw.
struct FloatingUI {
  void Hide();
  void Show();  // on top of its siblings, unless it was shown already

  // The part that should stay readable. Measure it again when its size has changed.
  void MeasureArea(SVGEntity& part);
  SVGEntity::Bounds GetArea() const;

  SVGEntity* m_Root = nullptr;
  SVGEntity* m_Parent = nullptr;  // known from the first Hide on
  bool m_Hidden = false;

 private:
  SVGEntity::Bounds m_Area;  // relative to the root, at scale 1
};
