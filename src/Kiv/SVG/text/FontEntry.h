#pragma once
#include <cstdint>

#include "Kiv/SVG/Float4.h"
#include "engine/drawing/textures/GlyphSheet.h"

// One glyph of a font layer, ready for layout. Metrics are in layer units, relative to the pen; y grows down.
class FontEntry {
 public:
  // The glyph must outlive the entry.
  explicit FontEntry(const GlyphSheet::Glyph& glyph)
      : m_rect{float(glyph.m_OffsetX), float(glyph.m_OffsetY), float(glyph.m_OffsetX + glyph.m_SizeX),
               float(glyph.m_OffsetY + glyph.m_SizeY)},
        m_texCoords{glyph.m_U, 1 - (glyph.m_V + glyph.m_DV), glyph.m_U + glyph.m_DU, 1 - glyph.m_V},
        m_advance{float(glyph.m_Width), 0, float(glyph.m_Width), 0},
        m_glyph(&glyph) {}

  char16_t GetChar() const { return char16_t(m_glyph->m_Char); }
  int GetFontIndex() const { return m_glyph->m_FontIndex; }
  // A key that is unique among the glyphs of its layer.
  int64_t GetValue() const { return int64_t(GetChar()) << 16 | ((GetFontIndex() + 1) & 15); }

  int GetWidth() const { return m_glyph->m_Width; }  // the pen advance
  int GetHeight() const { return m_glyph->m_Height; }
  // The rectangle that is drawn.
  int GetOffsetX() const { return m_glyph->m_OffsetX; }
  int GetOffsetY() const { return m_glyph->m_OffsetY; }
  int GetSizeX() const { return m_glyph->m_SizeX; }
  int GetSizeY() const { return m_glyph->m_SizeY; }
  // The glyph's texture, and its rectangle there from the upper left corner.
  int GetBitmapIndex() const { return m_glyph->m_BitmapIndex; }
  float GetU() const { return m_glyph->m_U; }
  float GetV() const { return m_glyph->m_V; }
  float GetDU() const { return m_glyph->m_DU; }
  float GetDV() const { return m_glyph->m_DV; }

  // The same metrics as SIMD vectors, for fast layout.
  Float4 GetRect() const { return m_rect; }            // left, top, right, bottom
  Float4 GetTexCoords() const { return m_texCoords; }  // lower left and upper right corner; v grows up
  Float4 GetAdvance() const { return m_advance; }      // add this to a quad to advance it by the glyph's width

 private:
  Float4 m_rect, m_texCoords, m_advance;
  const GlyphSheet::Glyph* m_glyph;
};
