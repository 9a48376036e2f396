#pragma once
#include "Kiv/SVG/scene/SVGCorners.h"
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// A box that stretches: a picture cut into nine parts, whose corners keep their size. It can end at a share of its
// width, which makes a bar that fills.
class SVGPanel final : public SVGTexturedEntity, public SVGCorners {
 public:
  SVGPanel() : SVGTexturedEntity(SVGEntityType_Panel) {}
  explicit SVGPanel(const SVGPanel& source);  // whole, even when that one is cropped

  void SetHorizontalFillCrop(float share) {
    m_HorizontalCropEnabled = true;
    m_HorizontalFillCropRatio = share;
  }
  void DisableHorizontalFillCrop() { m_HorizontalCropEnabled = false; }

  void Render() override;

 private:
  // A third of the panel across: from where to where, and how much of the picture's third it shows.
  struct Column {
    float left, right, share = 1;
  };
  std::array<Column, 3> GetColumns() const;
  std::array<Vector2, 2> GenerateUVCoordinates(size_t row, size_t column, float share) const;

  bool m_HorizontalCropEnabled = false;
  float m_HorizontalFillCropRatio = 1;
};
