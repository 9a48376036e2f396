#include "Kiv/SVG/text/TextSetter.h"

#include <limits>
#include <vector>

#include "Kiv/SVG/text/ReadingOrder.h"

namespace {

constexpr char16_t kHardBlank = u'\u00A0';  // holds words together
constexpr float kBreakStep = 1.5f;          // a line feed leaves more room than a full line does
constexpr float kEndless = std::numeric_limits<float>::infinity();

bool isBlank(char16_t c) { return c == u' ' || c == kHardBlank; }
bool isLineEnd(char16_t c) { return c == u'\n' || c == u'\r'; }

Float4 all(float value) { return Float4{value, value, value, value}; }
Float4 across(float way) { return Float4{way, 0, way, 0}; }  // an offset to the right

}  // namespace

TextSetter::TextSetter(const SVGText& text, ReadingOrder& words, const FontLayer& layer)
    : m_text(text),
      m_order(words),
      m_words(words.GetLetters()),
      m_layer(layer),
      m_scale(text.m_FontSize / float(layer.GetFontSize()) * text.m_pFont->GetFontScaling()),
      m_step(m_scale * text.m_pFont->GetFontSpacing() * text.m_Spacing),
      m_blankStep(m_step * layer.GetSpaceWidth()),
      m_lineStep(m_scale * layer.GetLineHeight() * text.m_pFont->GetLineSpacing()),
      m_widest(text.m_TextBoxType == SVGTextBox_Wrap ? text.m_TextBoxSize.x : kEndless),
      m_isInBox(text.GetSVGSourceFormat() == eUIT),
      m_alignment(float(text.m_HorzAlign) / 2),
      m_lowest(all(kEndless)),
      m_highest(all(-kEndless)) {
  // Left is where a line begins, which in Arabic is the right edge of the box.
  if (m_isInBox && text.m_HorzAlign == SVGTextAlignmentHorz_Left && words.IsRightToLeft()) m_alignment = 1;
}

size_t TextSetter::Set(TextQuad* const quads) {
  // Usually each glyph advances the pen by its own width.
  const bool isPlain = m_text.m_FixedWidth == SVGTextFixedWidth_None && SVGText::m_Kerning;
  TextQuad* next = quads;
  bool mayBreakWord = true;
  float y = 0;
  for (size_t begin = 0; begin < m_words.size(); m_lineCount++) {
    const Line line = isPlain ? FillLine<true>(begin, next, mayBreakWord) : FillLine<false>(begin, next, mayBreakWord);
    if (!isPlain || m_order.IsNeeded()) Rearrange(begin, line.end, next);
    Align({next, line.endQuads}, line.width, y);
    next = line.endQuads;

    // Spaces at which a line wraps vanish.
    const bool isFed = line.reason == Line::eLineFeed;
    begin = isFed ? line.end + 1 : m_words.find_first_not_of(u' ', line.end);
    y += isFed ? m_lineStep * kBreakStep : m_lineStep;
    // A text that is aligned around its position, without a box, wraps a word only once.
    mayBreakWord = m_isInBox || line.reason != Line::eWordMoves;
  }
  return size_t(next - quads);
}

// ---- lines ----

// A word that fills the line by itself is broken, and a glyph wider than the box gets its own line. This is the hot
// loop: for plain text it makes no calls and keeps its state in locals.
template <bool kIsPlain>
TextSetter::Line TextSetter::FillLine(size_t begin, TextQuad* const quads, bool mayBreakWord) const {
  const std::u16string_view words = m_words;
  const FontLayer::Letters letters = m_layer.GetLetters();
  const Float4 scale = all(m_scale), step = all(m_step), blank = across(m_blankStep);
  const float widest = m_widest;
  Float4 pen{};
  TextQuad* quad = quads;
  Line upToWord{begin, quads, 0, Line::eWordMoves};
  for (size_t at = begin; at < words.size(); at++) {
    const char16_t c = words[at];
    if (c <= u' ' || c == kHardBlank) [[unlikely]] {
      if (isLineEnd(c)) return {at, quad, pen[0], Line::eLineFeed};
      if (c == u' ' && pen[0] > widest) return {at, quad, pen[0], Line::eFull};
      if (c == u' ') upToWord = {at, quad, pen[0], Line::eWordMoves};
      if (isBlank(c)) {
        pen += blank;
        continue;
      }
    }
    const FontEntry* letter = letters.Find(c);
    if (!letter) continue;
    const Float4 moved = pen + (kIsPlain ? letter->GetAdvance() * step : across(GetAdvance(c)));
    if (moved[0] > widest && quad != quads) [[unlikely]] {
      if (upToWord.endQuads != quads) return upToWord;
      if (mayBreakWord) return {at, quad, pen[0], Line::eFull};
    }
    quad->SetPlace(pen + letter->GetPlace() * scale);
    quad++->m_Picture = letter->GetTexture();
    pen = moved;
  }
  return {words.size(), quad, pen[0], Line::eTextEnds};
}

// Moves a line's glyphs into visual order and centres fixed-width ones. The quads stay in logical order.
void TextSetter::Rearrange(size_t begin, size_t end, TextQuad* quads) const {
  std::vector<float> pens(end - begin);
  float x = 0;
  for (const int at : m_order.Arrange(begin, end)) {
    pens[size_t(at) - begin] = x;
    x += GetAdvance(m_words[size_t(at)]);
  }
  for (size_t at = begin; at < end; at++) {
    const FontEntry* letter = FindLetter(m_layer, m_words[at]);
    if (!letter) continue;
    // In the layer's units, whatever the size of the text.
    const float spare = HasFixedWidth(m_words[at]) ? m_layer.GetNumberFixedWidth() - float(letter->GetWidth()) : 0;
    quads++->SetPlace(across(pens[at - begin] + spare / 2) + letter->GetPlace() * m_scale);
  }
}

// Aligns within the box, or around the text's position.
inline void TextSetter::Align(std::span<TextQuad> quads, float width, float y) {
  const float boxWidth = m_text.m_TextBoxSize.x;
  const float squeeze = m_text.m_TextBoxType == SVGTextBox_Fit && width > boxWidth ? boxWidth / width : 1;
  const float left = ((m_isInBox ? boxWidth : 0) - width * squeeze) * m_alignment;
  const float top = m_isInBox ? y : y - m_lineStep * float(m_text.m_VertAlign) / 2;
  const Float4 scale{squeeze, 1, squeeze, 1}, shift{left, top, left, top};
  Float4 low = m_lowest, high = m_highest;
  for (TextQuad& quad : quads) {
    const Float4 place = quad.GetPlace() * scale + shift;
    quad.SetPlace(place);
    low = lowest(low, place), high = highest(high, place);
  }
  m_lowest = low, m_highest = high;
}

// ---- glyphs ----

const FontEntry* TextSetter::FindLetter(const FontLayer& layer, char16_t c) {
  return isBlank(c) || isLineEnd(c) ? nullptr : layer.GetLetters().Find(c);
}

float TextSetter::GetHeightOfNine() const {
  const FontEntry* nine = FindLetter(m_layer, u'9');
  return nine ? float(nine->GetSizeY()) * m_scale : 0;
}

float TextSetter::GetAdvance(char16_t c) const {
  if (isBlank(c)) return m_blankStep;
  const FontEntry* letter = FindLetter(m_layer, c);
  if (!letter) return 0;
  float width = HasFixedWidth(c) ? m_layer.GetNumberFixedWidth() : float(letter->GetWidth());
  // All layers use the same layer's value, so that they stay aligned.
  if (const FontEntry* first = SVGText::m_Kerning ? nullptr : m_text.m_pFont->GetLayer(0).FindEntry(c))
    width += float(first->GetOffsetX());
  return width * m_step;
}

bool TextSetter::HasFixedWidth(char16_t c) const {
  return m_text.m_FixedWidth == SVGTextFixedWidth_All ||
         (m_text.m_FixedWidth == SVGTextFixedWidth_Numbers && c >= u'0' && c <= u'9');
}
