/*
 * Draws a line as a strip of textured quads, one for each segment between neighbouring render
 * points. Changing the points only marks the spline as out of date, and the next Render that
 * really draws rebuilds the render points.
 */
#include "Kiv/SVG/SVGPath.h"

SVGPath::SVGPath(const SVGPath& source)
    : SVGTexturedEntity(source), m_Points(source.m_Points), m_LineWidth(source.m_LineWidth) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
}

void SVGPath::AddPoint(Vector3 point) {
  m_Points.push_back(point);
  m_SplineDirty = true;
}

void SVGPath::SetPoints(std::vector<Vector3> points) {
  m_Points = std::move(points);
  m_SplineDirty = true;
}

void SVGPath::OnTextureChanged() {
  m_Sprite.m_material = GetMaterial();
  m_Sprite.m_texCoords = GetPictureCorners();
}

void SVGPath::UpdateRenderPoints() {
  if (!m_SplineDirty) return;
  m_SplineDirty = false;
  // Below 2 the points are joined directly. Otherwise a factor of 4 with 5 points asks the spline
  // for 20.
  if (m_SplineFactor < 2) {
    m_RenderPoints = m_Points;
    return;
  }
  m_Spline.SetPoints(m_Points);
  m_Spline.Approximate(m_SplineFactor * int(m_Points.size()), m_RenderPoints);
}

void SVGPath::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = m_TextureMapping ? RendererIfSeen() : nullptr;
  // With fewer than two points there is no segment, and the unsigned `size() - 2` below would wrap
  // round.
  if (!renderer || m_Points.size() < 2) return;
  UpdateRenderPoints();

  const float half = m_LineWidth / 2;
  const auto across = [&](size_t segment) {
    // The direction is turned by a quarter: a segment from (0,0) to (10,0) gives (0,-1).
    const Vector3 back = normalised(m_RenderPoints[segment] - m_RenderPoints[segment + 1]);
    return Vector2(-back.y, back.x);
  };
  const Matrix4& world = GetWorldMatrix();
  m_Sprite.m_color = GetRenderColour();
  Vector2 side = across(0) * half;
  const size_t last = m_RenderPoints.size() - 2;
  for (size_t i = 0; i <= last; i++) {
    const Vector2 from(m_RenderPoints[i]), to(m_RenderPoints[i + 1]);
    // Where two segments meet, both end on the line half-way between them.
    const Vector2 endSide = (i < last ? normalised(across(i) + across(i + 1)) : across(i)) * half;
    m_Sprite.m_verts = {ToScene(world, from + side), ToScene(world, to + endSide), ToScene(world, from - side),
                        ToScene(world, to - endSide)};
    renderer->SubmitSprite(m_Sprite);
    // The next quad starts on the edge where this one ended, so the strip has no gap.
    side = endSide;
  }
}
