#pragma once
#include "Kiv/SVG/scene/SVGTexturedEntity.h"
#include "Kiv/SVG/scene/Spline.h"

// A textured ribbon along a spline.
class SVGPath final : public SVGTexturedEntity {
 public:
  SVGPath() : SVGTexturedEntity(SVGEntityType_Path) {}
  explicit SVGPath(const SVGPath& source);  // without its texture

  void AddPoint(Vector3 point);
  void SetPoints(std::vector<Vector3> points);
  void ClearPoints() { SetPoints({}); }
  const std::vector<Vector3>& GetPoints() const { return m_Points; }

  void SetLineWidth(float width) { m_LineWidth = width; }
  float GetLineWidth() const { return m_LineWidth; }
  // Sets the segments per point, effective at the next change of points. Below 2, points are joined by straight lines.
  void SetSplineFactor(int factor) { m_SplineFactor = factor; }
  int GetSplineFactor() const { return m_SplineFactor; }

  void Render() override;

 private:
  void UpdateRenderPoints();

  std::vector<Vector3> m_Points, m_RenderPoints;
  Spline m_Spline;
  bool m_SplineDirty = true;
  float m_LineWidth = 100;
  int m_SplineFactor = 4;
};
