#pragma once
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// A ring that fills clockwise from the top, used as a timer.
class SVGDonut final : public SVGTexturedEntity {
 public:
  SVGDonut() : SVGTexturedEntity(SVGEntityType_Wave) {}
  explicit SVGDonut(const SVGDonut& source);  // copies neither the radius, the fill nor the texture

  void SetFillPercent(float share) { m_FillPercent = share; }
  float GetFillPercent() const { return m_FillPercent; }
  void SetNumSegments(int segments);  // call before setting the texture, since new segments have none
  void SetRadius(float radius, float radiusInner) { m_Radius = radius, m_InnerRadius = radiusInner; }

  void Render() override;

 private:
  int m_NumSprites = 30;
  float m_FillPercent = 1;
  float m_Radius = 180, m_InnerRadius = 150;
};
