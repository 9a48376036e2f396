#pragma once
#include <span>
#include <string_view>

#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"

class ReadingOrder;

// Sets a text in the letters of one font layer, line by line. A pen leaves a quad for every letter until the line is
// full and goes back to where the last word began; then the line is put in order and aligned.
class TextSetter {
 public:
  using TextQuad = SVGText::TextQuad;

  // The layer must have a font size.
  TextSetter(const SVGText& text, ReadingOrder& words, const FontLayer& layer);
  // Writes from `quads` on, where there is room for one for each letter, and returns how many there are.
  size_t Set(TextQuad* quads);

  int GetLineCount() const { return m_lineCount; }
  SVGEntity::Bounds GetBounds() const { return {{m_lowest[0], m_lowest[1]}, {m_highest[2], m_highest[3]}}; }
  float GetHeightOfNine() const;  // 0 without one

  static const FontEntry* FindLetter(const FontLayer& layer, char16_t c);  // null for what leaves no quad

 private:
  struct Line {
    size_t end;          // its place in the text
    TextQuad* endQuads;  // behind its last letter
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
  const float m_scale, m_step;  // of a letter's size, and of its width
  const float m_blankStep, m_lineStep, m_widest;
  const bool m_isInBox;

  int m_lineCount = 0;
  Float4 m_lowest, m_highest;  // of the places of all finished lines
};
