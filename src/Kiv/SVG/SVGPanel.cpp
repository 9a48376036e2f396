/*
 * Draws a textured box as up to nine quads, three columns by three rows, submitted one at a time
 * through a single reused sprite. The columns carry the horizontal crop, while Render works out
 * the rows and pairs them with thirds of the picture. Corner sizes are divided by the panel's own
 * scale before the world matrix applies it. A texture change stores only the material; colour,
 * corners and texture coordinates are written anew on each draw.
 */
#include "Kiv/SVG/SVGPanel.h"

#include <algorithm>

SVGPanel::SVGPanel(const SVGPanel& source) : SVGTexturedEntity(source), m_CornerSize(source.m_CornerSize) {
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
  if (source.m_TextureMapping) SetTextureInternal(source.m_TextureMapping);
  RefreshTextureMapping();
}

bool SVGPanel::SetTexture(std::string_view textureFile) {
  // Noted before the picture loads and kept once it is not zero, so later calls to SetSize leave
  // it alone.
  if (m_SourceSize == Vector2(0)) m_SourceSize = GetSize();
  return SVGTexturedEntity::SetTexture(textureFile);
}

void SVGPanel::OnTextureChanged() { m_Sprite.m_material = GetMaterial(); }

// The corners look the same whatever the panel's own scale.
std::array<SVGPanel::Column, 3> SVGPanel::GetColumns() const {
  // With a corner of 20 and a scale of 2 this is 10 local units. Render has turned away a scale of
  // zero before it gets here.
  const float left = GetAnchor().x, right = left + GetSize().x, corner = std::abs(m_CornerSize.x / GetScale().x);
  std::array<Column, 3> columns{{{left, left + corner}, {left + corner, right - corner}, {right - corner, right}}};
  if (!m_HorizontalCropEnabled || m_HorizontalFillCropRatio >= 1) return columns;

  const float end = left + GetSize().x * std::max(m_HorizontalFillCropRatio, 0.f);
  for (int i = 0; i < 3; i++) {
    Column& column = columns[size_t(i)];
    if (end >= column.right) continue;
    const float shown = std::max(end - column.left, 0.f);
    // Width 100, corner 20, ratio .1: the end is 10, so the left cap shows 10 of 20 with share .5,
    // and the other columns shrink to nothing.
    if (i != 1) column.share = shown / (column.right - column.left);  // caps are cut, the middle is squeezed
    column.right = column.left + shown;
  }
  return columns;
}

void SVGPanel::Render() {
  SVGEntity::Render();
  TRWSpriteRenderer* renderer = RendererIfSeen();
  if (!renderer || GetScale().x == 0 || GetScale().y == 0) return;

  const float top = GetAnchor().y, bottom = top + GetSize().y, corner = std::abs(m_CornerSize.y / GetScale().y);
  const std::array<float, 4> rows{top, top + corner, bottom - corner, bottom};
  const Vector4 picture = m_TextureMapping ? m_TextureMapping->m_UVRange : Vector4(0, 0, 1, 1);
  const Vector2 third = Vector2(picture.z, picture.w) / 3.f;
  const auto columns = GetColumns();
  const Matrix4& world = GetWorldMatrix();
  m_Sprite.m_color = GetRenderColour();

  for (size_t row = 0; row < 3; row++) {
    // The lowest y takes the highest third of the picture, as v runs against y.
    const float y0 = rows[row], y1 = rows[row + 1], v = picture.y + third.y * float(2 - row);
    for (size_t i = 0; i < 3; i++) {
      const Column& column = columns[i];
      if (column.left == column.right || y0 == y1) continue;
      const float u = picture.x + third.x * float(i);
      m_Sprite.m_texCoords = {Vector2(u, v), Vector2(u + third.x * column.share, v + third.y)};
      m_Sprite.m_verts = {ToScene(world, {column.left, y0}), ToScene(world, {column.right, y0}),
                          ToScene(world, {column.left, y1}), ToScene(world, {column.right, y1})};
      renderer->SubmitSprite(m_Sprite);
    }
  }
}
