#pragma once
#include "Kiv/SVG/scene/SVGCorners.h"
#include "Kiv/SVG/scene/SVGTexturedEntity.h"

// A nine-slice image whose corners keep their size. It can be cropped to a fraction of its width to make a progress
// bar.
class SVGPanel final : public SVGTexturedEntity, public SVGCorners {
 public:
  SVGPanel() : SVGTexturedEntity(SVGEntityType_Panel) {}
  explicit SVGPanel(const SVGPanel& source);  // the copy is not cropped

  void SetHorizontalFillCrop(float share) {
    m_HorizontalCropEnabled = true;
    m_HorizontalFillCropRatio = share;
  }
  float GetHorizontalFillCrop() const { return m_HorizontalFillCropRatio; }
  void DisableHorizontalFillCrop() { m_HorizontalCropEnabled = false; }

  void Render() override;

 private:
  // One of the panel's three columns: its horizontal extent, and how much of its texture slice it shows.
  struct Column {
    float left, right, share = 1;
  };
  std::array<Column, 3> GetColumns() const;
  std::array<Vector2, 2> GenerateUVCoordinates(size_t row, size_t column, float share) const;

  bool m_HorizontalCropEnabled = false;
  float m_HorizontalFillCropRatio = 1;
};
