#include "Kiv/SVG/text/GlyphLayout.h"

#include <limits>
#include <vector>

#include "Kiv/SVG/text/BidiText.h"

namespace {

constexpr float kLineFeedHeight = 1.5f;  // in lines
constexpr float kUnlimited = std::numeric_limits<float>::infinity();

bool isLineFeed(char16_t c) { return c == u'\n' || c == u'\r'; }

Float4 splat(float value) { return Float4{value, value, value, value}; }
Float4 shiftRight(float distance) { return Float4{distance, 0, distance, 0}; }  // for a quad's rectangle

}  // namespace

GlyphLayout::GlyphLayout(const SVGText& text, BidiText& characters, const FontLayer& layer)
    : m_text(text),
      m_bidi(characters),
      m_characters(characters.GetCharacters()),
      m_layer(layer),
      m_sizeScale(text.m_FontSize / float(layer.GetFontSize()) * text.m_pFont->GetFontScaling()),
      m_advanceScale(m_sizeScale * text.m_pFont->GetFontSpacing() * text.m_Spacing),
      m_spaceAdvance(m_advanceScale * layer.GetSpaceWidth()),
      m_lineHeight(m_sizeScale * layer.GetLineHeight() * text.m_pFont->GetLineSpacing()),
      m_maxWidth(text.m_TextBoxType == SVGTextBox_Wrap && !text.m_IsFormattedNumber ? text.m_TextBoxSize.x
                                                                                    : kUnlimited),
      m_isInBox(text.GetSVGSourceFormat() == eUIT),
      m_alignment(float(text.m_HorzAlign) / 2),
      m_boundsMin(splat(kUnlimited)),
      m_boundsMax(splat(-kUnlimited)) {
  // Left means where a line begins, which in right-to-left text is the right edge of the box.
  if (m_isInBox && text.m_HorzAlign == SVGTextAlignmentHorz_Left && characters.IsRightToLeft()) m_alignment = 1;
}

size_t GlyphLayout::LayOut(TextQuad* const quads) {
  // Usually each glyph advances the pen by its own width.
  const bool isPlain = m_text.m_FixedWidth == SVGTextFixedWidth_None && SVGText::m_Kerning;
  TextQuad* next = quads;
  bool mayBreakWord = true;
  float y = 0;
  for (size_t begin = 0; begin < m_characters.size(); m_lineCount++) {
    const Line line = isPlain ? FillLine<true>(begin, next, mayBreakWord) : FillLine<false>(begin, next, mayBreakWord);
    if (!isPlain || m_bidi.IsBidirectional()) ReorderLine(begin, line.end, next);
    AlignLine({next, line.endQuads}, line.width, y);
    next = line.endQuads;

    // Spaces at which a line wraps are dropped.
    const bool endsInLineFeed = line.reason == Line::eLineFeed;
    begin = endsInLineFeed ? line.end + 1 : m_characters.find_first_not_of(u' ', line.end);
    y += endsInLineFeed ? m_lineHeight * kLineFeedHeight : m_lineHeight;
    // A text that is aligned around its position, without a box, wraps a word only once.
    mayBreakWord = m_isInBox || line.reason != Line::eWordWraps;
  }
  return size_t(next - quads);
}

// ---- lines ----

// A word that fills the line by itself is broken, and a glyph wider than the box gets its own line. This is the hot
// loop: for plain text it makes no calls and keeps its state in locals.
template <bool kIsPlain>
GlyphLayout::Line GlyphLayout::FillLine(size_t begin, TextQuad* const quads, bool mayBreakWord) const {
  const std::u16string_view characters = m_characters;
  const FontLayer::GlyphTable glyphs = m_layer.GetGlyphTable();
  const Float4 sizeScale = splat(m_sizeScale), advanceScale = splat(m_advanceScale);
  const Float4 spaceAdvance = shiftRight(m_spaceAdvance);
  const float maxWidth = m_maxWidth;
  Float4 pen{};
  TextQuad* quad = quads;
  Line upToWord{begin, quads, 0, Line::eWordWraps};
  for (size_t at = begin; at < characters.size(); at++) {
    const char16_t c = characters[at];
    if (c <= u' ' || c == kNoBreakSpace) [[unlikely]] {
      if (isLineFeed(c)) return {at, quad, pen[0], Line::eLineFeed};
      if (c == u' ' && pen[0] > maxWidth) return {at, quad, pen[0], Line::eFull};
      if (c == u' ') upToWord = {at, quad, pen[0], Line::eWordWraps};
      if (isSpace(c)) {
        pen += spaceAdvance;
        continue;
      }
    }
    const FontEntry* glyph = glyphs.Find(c);
    if (!glyph) continue;
    const Float4 nextPen = pen + (kIsPlain ? glyph->GetAdvance() * advanceScale : shiftRight(GetAdvance(c)));
    if (nextPen[0] > maxWidth && quad != quads) [[unlikely]] {
      if (upToWord.endQuads != quads) return upToWord;
      if (mayBreakWord) return {at, quad, pen[0], Line::eFull};
    }
    quad->SetRect(pen + glyph->GetRect() * sizeScale);
    quad++->m_TexCoords = glyph->GetTexCoords();
    pen = nextPen;
  }
  return {characters.size(), quad, pen[0], Line::eTextEnds};
}

// Moves a line's glyphs into visual order and centres fixed-width ones. The quads stay in logical order.
void GlyphLayout::ReorderLine(size_t begin, size_t end, TextQuad* quads) const {
  std::vector<float> pens(end - begin);
  float x = 0;
  for (const int at : m_bidi.GetVisualOrder(begin, end)) {
    pens[size_t(at) - begin] = x;
    x += GetAdvance(m_characters[size_t(at)]);
  }
  for (size_t at = begin; at < end; at++) {
    const FontEntry* glyph = FindGlyph(m_layer, m_characters[at]);
    if (!glyph) continue;
    // This width is not scaled with the text.
    const float freeWidth =
        HasFixedWidth(m_characters[at]) ? m_layer.GetNumberFixedWidth() - float(glyph->GetWidth()) : 0;
    quads++->SetRect(shiftRight(pens[at - begin] + freeWidth / 2) + glyph->GetRect() * m_sizeScale);
  }
}

// Aligns within the box, or around the text's position. Numbers and times are squeezed rather than wrapped.
inline void GlyphLayout::AlignLine(std::span<TextQuad> quads, float width, float y) {
  const float boxWidth = m_text.m_TextBoxSize.x;
  const bool mayBeSqueezed =
      m_text.m_TextBoxType == SVGTextBox_Fit || (m_text.m_TextBoxType == SVGTextBox_Wrap && m_text.m_IsFormattedNumber);
  const float squeeze = mayBeSqueezed && width > boxWidth ? boxWidth / width : 1;
  const float left = ((m_isInBox ? boxWidth : 0) - width * squeeze) * m_alignment;
  const float top = m_isInBox ? y : y - m_lineHeight * float(m_text.m_VertAlign) / 2;
  const Float4 scale{squeeze, 1, squeeze, 1}, shift{left, top, left, top};
  Float4 boundsMin = m_boundsMin, boundsMax = m_boundsMax;
  for (TextQuad& quad : quads) {
    const Float4 rect = quad.GetRect() * scale + shift;
    quad.SetRect(rect);
    boundsMin = minimum(boundsMin, rect), boundsMax = maximum(boundsMax, rect);
  }
  m_boundsMin = boundsMin, m_boundsMax = boundsMax;
}

// ---- glyphs ----

const FontEntry* GlyphLayout::FindGlyph(const FontLayer& layer, char16_t c) {
  return isSpace(c) || isLineFeed(c) ? nullptr : layer.GetGlyphTable().Find(c);
}

float GlyphLayout::GetHeightOfNine() const {
  const FontEntry* nine = FindGlyph(m_layer, u'9');
  return nine ? float(nine->GetSizeY()) * m_sizeScale : 0;
}

float GlyphLayout::GetAdvance(char16_t c) const {
  if (isSpace(c)) return m_spaceAdvance;
  const FontEntry* glyph = FindGlyph(m_layer, c);
  if (!glyph) return 0;
  float width = HasFixedWidth(c) ? m_layer.GetNumberFixedWidth() : float(glyph->GetWidth());
  // All layers use the first layer's offset, so that they stay aligned.
  if (const FontEntry* first = SVGText::m_Kerning ? nullptr : m_text.m_pFont->GetLayer(0).FindEntry(c))
    width += float(first->GetOffsetX());
  return width * m_advanceScale;
}

bool GlyphLayout::HasFixedWidth(char16_t c) const {
  return m_text.m_FixedWidth == SVGTextFixedWidth_All ||
         (m_text.m_FixedWidth == SVGTextFixedWidth_Numbers && c >= u'0' && c <= u'9');
}
