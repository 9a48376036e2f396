/*
 * Draws the ring as quads between the inner and the outer radius, each showing the same texture
 * area.
 */
#include "Kiv/SVG/scene/SVGDonut.h"

#include <algorithm>
#include <cmath>

SVGDonut::SVGDonut(const SVGDonut& source) : SVGTexturedEntity(source), m_NumSprites(source.m_NumSprites) {
  m_TexCoord = source.m_TexCoord;
}

void SVGDonut::SetNumSegments(int segments) {
  m_NumSprites = std::max(segments, 1);
  m_Sprite = {};
}

void SVGDonut::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  const bool isFilled = m_FillPercent > 0;
  if (!renderer || !isFilled) return;
  const auto direction = [&](int segment) {
    // The segments divide the filled angle, so a smaller fill narrows them and drops none. With 30
    // segments and a fill of .5, segment 15 is a quarter turn from the top, at (1, 0).
    const float angle = m_FillPercent * 2 * kPi * float(segment) / float(m_NumSprites);
    return Vector2(std::sin(angle), -std::cos(angle));
  };
  for (int i = 0; i < m_NumSprites; i++) {
    const Vector2 from = direction(i), to = direction(i + 1);
    SubmitQuad(*renderer, {from * m_InnerRadius, to * m_InnerRadius, from * m_Radius, to * m_Radius}, m_TexCoord);
  }
}
