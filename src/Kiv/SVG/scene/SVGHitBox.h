#pragma once
#include "Kiv/SVG/scene/SVGEntity.h"

// An invisible touch area. It can be made visible for debugging a screen.
class SVGHitBox final : public SVGEntity {
 public:
  SVGHitBox() : SVGEntity(SVGEntityType_HitBox) {}
  void ForceRender(bool force) { m_ForceRender = force; }
  static bool GetShowHitBoxes() { return m_ShowHitBoxes; }
  void Render() override;

 private:
  bool m_ForceRender = false;
  static inline bool m_ShowHitBoxes = false;
};
