#pragma once
#include <span>
#include <string_view>

#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"

class ReadingOrder;

// Lays out a text in one font layer, line by line. It emits a quad per glyph until the line is full, goes back to the
// start of the last word, then reorders and aligns the line.
class TextSetter {
 public:
  using TextQuad = SVGText::TextQuad;

  // The layer must have a font size.
  TextSetter(const SVGText& text, ReadingOrder& words, const FontLayer& layer);
  // Writes to `quads`, which must hold one quad per character, and returns the number written.
  size_t Set(TextQuad* quads);

  int GetLineCount() const { return m_lineCount; }
  SVGEntity::Bounds GetBounds() const { return {{m_lowest[0], m_lowest[1]}, {m_highest[2], m_highest[3]}}; }
  float GetHeightOfNine() const;  // the height of the glyph "9"; 0 when it is missing

  static const FontEntry* FindLetter(const FontLayer& layer, char16_t c);  // null for a character that has no quad

 private:
  struct Line {
    size_t end;          // its end index in the text
    TextQuad* endQuads;  // one past its last quad
    float width;
    enum Reason { eTextEnds, eLineFeed, eFull, eWordMoves } reason;
  };

  template <bool kIsPlain>
  Line FillLine(size_t begin, TextQuad* quads, bool mayBreakWord) const;
  void Rearrange(size_t begin, size_t end, TextQuad* quads) const;
  void Align(std::span<TextQuad> quads, float width, float y);
  float GetAdvance(char16_t c) const;
  bool HasFixedWidth(char16_t c) const;

  const SVGText& m_text;
  ReadingOrder& m_order;
  const std::u16string_view m_words;
  const FontLayer& m_layer;
  const float m_scale, m_step;  // the scale factors for a glyph's size and for its advance
  const float m_blankStep, m_lineStep, m_widest;
  const bool m_isInBox;
  float m_alignment;  // the share of a line's spare width that lies to its left

  int m_lineCount = 0;
  Float4 m_lowest, m_highest;  // the bounds of all finished lines
};
