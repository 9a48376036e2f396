#pragma once
#include "Kiv/SVG/SVGTexturedEntity.h"

// A box that stretches: a picture cut into nine parts, whose corners keep their size. It can end at a share of its
// width, which makes a bar that fills.
class SVGPanel final : public SVGTexturedEntity {
 public:
  SVGPanel() : SVGTexturedEntity(SVGEntityType_Panel) {}
  explicit SVGPanel(const SVGPanel& source);

  bool SetTexture(std::string_view textureFile);
  using SVGTexturedEntity::SetTexture;
  // The panel's size when it first got a picture by name, from which the corners take theirs.
  Vector2 GetTextureSize() const { return m_SourceSize; }
  Vector2 GetCornerSize() const { return m_CornerSize; }
  void SetCornerSize(Vector2 size) { m_CornerSize = glm::abs(size); }

  void SetHorizontalFillCrop(float share) {
    m_HorizontalCropEnabled = true;
    m_HorizontalFillCropRatio = share;
  }
  void DisableHorizontalFillCrop() { m_HorizontalCropEnabled = false; }

  void Render() override;

 private:
  void OnTextureChanged() override;
  // A third of the panel across: from where to where, and how much of the picture's third it shows.
  struct Column {
    float left, right, share = 1;
  };
  std::array<Column, 3> GetColumns() const;

  Vector2 m_CornerSize{0};
  Vector2 m_SourceSize{0};
  TRWSpriteRenderer::Sprite m_Sprite;
  bool m_HorizontalCropEnabled = false;
  float m_HorizontalFillCropRatio = 1;
};
