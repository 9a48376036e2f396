#include "Kiv/SVG/scene/SVGPanel.h"

#include <algorithm>

SVGPanel::SVGPanel(const SVGPanel& source) : SVGTexturedEntity(source), SVGCorners(source) { CopyAppearance(source); }

// The corners are divided by the panel's own scale, so that they keep their size on screen.
std::array<SVGPanel::Column, 3> SVGPanel::GetColumns() const {
  const float left = GetAnchor().x, right = left + GetSize().x, corner = std::abs(GetCornerSize().x / GetScale().x);
  std::array<Column, 3> columns{{{left, left + corner}, {left + corner, right - corner}, {right - corner, right}}};
  const float filled = m_HorizontalCropEnabled ? clamp01(m_HorizontalFillCropRatio) : 1;
  if (filled == 1) return columns;

  const float end = left + GetSize().x * filled;
  for (size_t i = 0; i < columns.size(); i++) {
    Column& column = columns[i];
    if (filled == 0 || end <= column.left) {
      column.right = column.left;
    } else if (end < column.right) {
      // The outer columns crop their texture, the middle one squeezes it.
      if (i != 1) column.share = (end - column.left) / (column.right - column.left);
      column.right = end;
    }
  }
  return columns;
}

// Rows are counted from the top, but texture coordinates from the bottom.
std::array<Vector2, 2> SVGPanel::GenerateUVCoordinates(size_t row, size_t column, float share) const {
  const Vector2 third = (m_TexCoord[1] - m_TexCoord[0]) / 3.f;
  const Vector2 low = m_TexCoord[0] + third * Vector2(column, 2 - row);
  return {low, low + third * Vector2(share, 1)};
}

void SVGPanel::Render() {
  TRWSpriteRenderer* renderer = BeginRender();
  if (!renderer || GetScale().x == 0 || GetScale().y == 0) return;

  const float top = GetAnchor().y, bottom = top + GetSize().y, corner = std::abs(GetCornerSize().y / GetScale().y);
  const std::array<float, 4> rows{top, top + corner, bottom - corner, bottom};
  const auto columns = GetColumns();
  for (size_t row = 0; row < 3; row++) {
    const float y0 = rows[row], y1 = rows[row + 1];
    for (size_t column = 0; column < 3; column++) {
      const auto [x0, x1, share] = columns[column];
      if (x0 == x1 || y0 == y1) continue;
      SubmitQuad(*renderer, {{{x0, y0}, {x1, y0}, {x0, y1}, {x1, y1}}}, GenerateUVCoordinates(row, column, share));
    }
  }
}
