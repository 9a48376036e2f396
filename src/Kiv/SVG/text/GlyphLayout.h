#pragma once
#include <span>
#include <string_view>

#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"

class BidiText;

// Lays out a text in one font layer, line by line. It emits a quad per glyph until the line is full, goes back to the
// start of the last word, then reorders and aligns the line.
class GlyphLayout {
 public:
  using TextQuad = SVGText::TextQuad;

  // The layer must have a font size.
  GlyphLayout(const SVGText& text, BidiText& characters, const FontLayer& layer);
  // Writes to `quads`, which must hold one quad per character, and returns the number written.
  size_t LayOut(TextQuad* quads);

  int GetLineCount() const { return m_lineCount; }
  SVGEntity::Bounds GetBounds() const { return {{m_boundsMin[0], m_boundsMin[1]}, {m_boundsMax[2], m_boundsMax[3]}}; }
  float GetHeightOfNine() const;  // the height of the glyph "9"; 0 when it is missing

  static const FontEntry* FindGlyph(const FontLayer& layer, char16_t c);  // null for a character that has no quad

 private:
  struct Line {
    size_t end;          // its end index in the text
    TextQuad* endQuads;  // one past its last quad
    float width;
    enum Reason { eTextEnds, eLineFeed, eFull, eWordWraps } reason;
  };

  template <bool kIsPlain>
  Line FillLine(size_t begin, TextQuad* quads, bool mayBreakWord) const;
  void ReorderLine(size_t begin, size_t end, TextQuad* quads) const;
  void AlignLine(std::span<TextQuad> quads, float width, float y);
  float GetAdvance(char16_t c) const;
  bool HasFixedWidth(char16_t c) const;

  const SVGText& m_text;
  BidiText& m_bidi;
  const std::u16string_view m_characters;
  const FontLayer& m_layer;
  const float m_sizeScale, m_advanceScale;  // from layer units to the text's units
  const float m_spaceAdvance, m_lineHeight, m_maxWidth;
  const bool m_isInBox;
  float m_alignment;  // the fraction of a line's free width that lies to its left

  int m_lineCount = 0;
  Float4 m_boundsMin, m_boundsMax;  // of all finished lines
};
