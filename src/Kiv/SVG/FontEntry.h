#pragma once
#include <cstdint>

#include "Kiv/SVG/Four.h"
#include "engine/drawing/GlyphSheet.h"

// One letter of a font layer, ready for setting. Measures are in the layer's own units, from the pen; y grows down.
class FontEntry {
 public:
  // The glyph must live as long as this.
  explicit FontEntry(const GlyphSheet::Glyph& glyph)
      : m_place{float(glyph.offsetX), float(glyph.offsetY), float(glyph.offsetX + glyph.sizeX),
                float(glyph.offsetY + glyph.sizeY)},
        m_picture{glyph.u, 1 - (glyph.v + glyph.dv), glyph.u + glyph.du, 1 - glyph.v},
        m_advance{float(glyph.width), 0, float(glyph.width), 0},
        m_glyph(&glyph) {}

  char16_t GetChar() const { return char16_t(m_glyph->character); }
  int GetFontIndex() const { return m_glyph->fontIndex; }
  // Tells it from all other letters of its layer.
  int64_t GetValue() const { return int64_t(GetChar()) << 16 | ((GetFontIndex() + 1) & 15); }

  int GetWidth() const { return m_glyph->width; }  // by which the pen moves on
  int GetHeight() const { return m_glyph->height; }
  // The rectangle that is drawn.
  int GetOffsetX() const { return m_glyph->offsetX; }
  int GetOffsetY() const { return m_glyph->offsetY; }
  int GetSizeX() const { return m_glyph->sizeX; }
  int GetSizeY() const { return m_glyph->sizeY; }
  // Its picture, and the rectangle on it from the upper left corner.
  int GetBitmapIndex() const { return m_glyph->bitmapIndex; }
  float GetU() const { return m_glyph->u; }
  float GetV() const { return m_glyph->v; }
  float GetDU() const { return m_glyph->du; }
  float GetDV() const { return m_glyph->dv; }

  // The same for those who set thousands.
  Four GetPlace() const { return m_place; }      // left, top, right, bottom
  Four GetPicture() const { return m_picture; }  // lower left and upper right corner; v grows up
  Four GetAdvance() const { return m_advance; }  // moves a place on by the width

 private:
  Four m_place, m_picture, m_advance;
  const GlyphSheet::Glyph* m_glyph;
};
