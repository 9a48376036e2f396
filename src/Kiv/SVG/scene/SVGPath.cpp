/*
 * Draws a line through a list of points as a strip of textured quads, one per segment. Changing
 * the points only marks the spline as dirty, and the next Render recalculates the points to draw.
 */
#include "Kiv/SVG/scene/SVGPath.h"

SVGPath::SVGPath(const SVGPath& source)
    : SVGTexturedEntity(source), m_Points(source.m_Points), m_LineWidth(source.m_LineWidth) {}

void SVGPath::AddPoint(Vector3 point) {
  m_Points.push_back(point);
  m_SplineDirty = true;
}

void SVGPath::SetPoints(std::vector<Vector3> points) {
  m_Points = std::move(points);
  m_SplineDirty = true;
}

void SVGPath::UpdateRenderPoints() {
  if (!m_SplineDirty) return;
  m_SplineDirty = false;
  // Below a factor of 2 the points are joined by straight lines. Otherwise a factor of 4 with 5
  // points asks the spline for 20.
  if (m_SplineFactor < 2) {
    m_RenderPoints = m_Points;
    return;
  }
  m_Spline.SetPoints(m_Points);
  m_Spline.Approximate(m_SplineFactor * int(m_Points.size()), m_RenderPoints);
}

void SVGPath::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  if (!renderer || !GetTextureMapping() || m_Points.size() < 2) return;
  UpdateRenderPoints();

  const float half = m_LineWidth / 2;
  // Unit vector at right angles to a segment: from (0, 0) to (10, 0) it is (0, -1).
  const auto across = [&](size_t segment) {
    const Vector3 back = m_RenderPoints[segment] - m_RenderPoints[segment + 1];
    return normalised(Vector2(-back.y, back.x));
  };
  Vector2 side = across(0) * half;
  const size_t last = m_RenderPoints.size() - 2;
  for (size_t i = 0; i <= last; i++) {
    const Vector2 from(m_RenderPoints[i]), to(m_RenderPoints[i + 1]);
    // Two segments meet at the bisector of the angle between them.
    const Vector2 endSide = (i < last ? normalised(across(i) + across(i + 1)) : across(i)) * half;
    SubmitQuad(*renderer, {from + side, to + endSide, from - side, to - endSide}, m_TexCoord);
    // The next quad starts with the edge this one ended on, which leaves no gap at the joint.
    side = endSide;
  }
}
