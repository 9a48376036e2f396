#include <algorithm>

#include "Kiv/SVG/DictionaryManager.h"
#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/ReadingOrder.h"
#include "Kiv/SVG/SVGText.h"
#include "core/framework/EngineConfig.h"
#include "engine/files/Codecs.h"

// Sets a text in the letters of one font layer: a pen goes from letter to letter, and whenever a line is full the word
// at its end moves to the next one.
class TextSetter {
 public:
  TextSetter(SVGText& text, const std::u16string& words, ReadingOrder& order, int layer)
      : m_text(text),
        m_words(words),
        m_order(order),
        m_layerNumber(layer),
        m_layer(text.m_pFont->GetLayer(layer)),
        m_measures(m_layer.GetSheet().GetMeasures()),
        m_scale(text.m_FontSize / float(m_layer.GetFontSize()) * text.m_pFont->GetFontScaling()),
        m_step(m_scale * text.m_pFont->GetFontSpacing() * text.m_Spacing),
        m_lineStep(m_scale * m_measures.lineHeight * text.m_pFont->GetLineSpacing()),
        m_widest(text.m_TextBoxType == SVGTextBox_Wrap ? text.m_TextBoxSize.x : 1e9f) {}

  void Set() {
    m_lineStart = m_wordStart = m_text.m_Quads.size();
    for (m_position = 0; m_position < m_words.size(); m_position++) {
      const char16_t c = m_words[m_position];
      if (c == u' ' || c == u'\u00A0')
        AddSpace();
      else if (c == u'\n' || c == u'\r')
        EndLine(m_text.m_Quads.size(), m_position, m_x, kBreakStep);
      else
        AddLetter(c);
    }
    EndLine(m_text.m_Quads.size(), m_words.size(), m_x, 0);
    EndRun();
  }

  int GetLines() const { return m_lines; }
  // Where the "9" of the first line begins and ends, by which single lines stand.
  Vector2 GetHeightOfNine() const {
    const GlyphSheet::Glyph* nine = m_layer.FindEntry(u'9');
    return nine ? m_scale * Vector2(nine->offsetY, nine->offsetY + nine->sizeY) : Vector2(0);
  }

 private:
  static constexpr float kBreakStep = 1.5f;  // a line feed leaves more room than a full line does

  void AddSpace() {
    m_wordStart = m_text.m_Quads.size();
    m_endOfWords = m_x;
    m_wordPosition = m_position + 1;
    if (!m_skipsSpaces) Advance(m_measures.spaceWidth, kNone);
    m_wordX = m_x;
  }

  void AddLetter(char16_t c) {
    const FontLayer::Letter* letter = c == ReadingOrder::kNoLetter ? nullptr : m_layer.FindLetter(c);
    if (!letter) return;
    float width = letter->width;
    Vector2 pen(m_x, m_y);
    if (m_text.m_FixedWidth != SVGTextFixedWidth_None && IsFixed(c)) {
      pen.x += (m_measures.digitWidth - width) / 2;
      width = m_measures.digitWidth;
    }
    if (m_x + width * m_step > m_widest) {
      pen.x -= m_x;
      MakeRoom(width * m_step);
      pen = {pen.x + m_x, m_y};
    }
    m_skipsSpaces = false;
    if (letter->picture != m_picture) StartRun(letter->picture);
    m_text.m_Quads.push_back(
        {pen + m_scale * letter->topLeft, pen + m_scale * letter->bottomRight, letter->uvLow, letter->uvHigh});
    Advance(width, m_text.m_Quads.size() - 1);
  }

  bool IsFixed(char16_t c) const { return m_text.m_FixedWidth == SVGTextFixedWidth_All || (c >= u'0' && c <= u'9'); }

  void StartRun(int picture) {
    m_picture = picture;
    EndRun();
    m_text.m_runs.push_back({m_layer.GetFontTexture(picture), m_layerNumber, 0});
  }

  void EndRun() {
    if (!m_text.m_runs.empty()) m_text.m_runs.back().end = m_text.m_Quads.size();
  }

  void Advance(float width, size_t quad) {
    const float before = m_x;
    m_x += width * m_step;
    if (m_order.IsNeeded()) m_places.push_back({m_position, before, m_x - before, quad});
  }

  // The word goes to the next line; one that fills the line is broken. A letter that is wider than the box stands
  // alone.
  void MakeRoom(float width) {
    if (m_wordStart > m_lineStart) {
      const float wordX = m_wordX, length = m_x - wordX;
      const size_t firstOfWord = m_wordStart;
      EndLine(firstOfWord, m_wordPosition, m_endOfWords, 1);
      for (size_t i = firstOfWord; i < m_text.m_Quads.size(); i++) MoveQuad(i, {-wordX, m_lineStep});
      for (Place& place : m_places) place.x -= wordX;
      m_x = length;
    }
    if (m_x + width > m_widest && m_text.m_Quads.size() > m_lineStart)
      EndLine(m_text.m_Quads.size(), m_position, m_x, 1);
  }

  void MoveQuad(size_t quad, Vector2 by) {
    m_text.m_Quads[quad].m_TopLeft += by;
    m_text.m_Quads[quad].m_BotRight += by;
  }

  // Aligns the letters up to `endQuad`, which is `end` in the text, and goes on `steps` lines below.
  void EndLine(size_t endQuad, size_t end, float width, float steps) {
    if (m_order.IsNeeded()) Arrange(end);
    const Vector2 box = m_text.m_TextBoxSize;
    const bool isSqueezed = m_text.m_TextBoxType == SVGTextBox_Fit && width > box.x;
    const float squeeze = isSqueezed ? box.x / width : 1;
    const float across = float(m_text.m_HorzAlign) / 2, down = float(m_text.m_VertAlign) / 2;
    const bool isInBox = m_text.GetSVGSourceFormat() == eUIT;
    const Vector2 offset = isInBox ? Vector2((box.x - width * squeeze) * across, 0)
                                   : Vector2(-width * squeeze * across, -m_lineStep * down);
    for (size_t i = m_lineStart; i < endQuad && (isSqueezed || offset != Vector2(0)); i++) {
      SVGText::TextQuad& quad = m_text.m_Quads[i];
      quad.m_TopLeft.x *= squeeze, quad.m_BotRight.x *= squeeze;
      MoveQuad(i, offset);
    }
    m_lineStart = m_wordStart = endQuad;
    m_lineBegin = m_wordPosition = end;
    m_x = m_wordX = m_endOfWords = 0;
    m_y += m_lineStep * steps;
    m_skipsSpaces = steps == 1;
    m_lines++;
  }

  // Puts the letters of a line into the order in which they are read. Blanks at its end take no room.
  void Arrange(size_t end) {
    size_t last = end;
    while (last > m_lineBegin && m_words[last - 1] == u' ') last--;
    float x = 0;
    for (int position : m_order.Arrange(m_lineBegin, last)) {
      const auto place = std::find_if(m_places.begin(), m_places.end(),
                                      [&](const Place& one) { return one.position == size_t(position); });
      if (place == m_places.end()) continue;
      if (place->quad != kNone) MoveQuad(place->quad, {x - place->x, 0});
      x += place->width;
    }
    std::erase_if(m_places, [&](const Place& place) { return place.position < end; });
  }

  SVGText& m_text;
  const std::u16string& m_words;
  ReadingOrder& m_order;
  const int m_layerNumber;
  const FontLayer& m_layer;
  const GlyphSheet::Measures& m_measures;
  const float m_scale, m_step, m_lineStep, m_widest;

  float m_x = 0, m_y = 0;
  size_t m_position = 0;
  size_t m_lineStart = 0, m_wordStart = 0;     // quads
  size_t m_lineBegin = 0, m_wordPosition = 0;  // places in the text
  float m_wordX = 0, m_endOfWords = 0;         // where the word begins, and where the one before it ended
  bool m_skipsSpaces = false;
  int m_lines = 0, m_picture = -1;

  static constexpr size_t kNone = size_t(-1);
  struct Place {
    size_t position;
    float x, width;
    size_t quad;
  };
  std::vector<Place> m_places;  // of the letters since the line's begin; only where the order is not that of the text
};

std::u16string SVGText::GetDisplayString() const {
  if (!m_DictionaryText) return toUtf16(m_Text);
  const size_t length = m_Text.size();
  if (length > 2 && (m_Text[0] == '\'' || m_Text[0] == '"') && m_Text.back() == m_Text[0])
    return toUtf16(std::string_view(m_Text).substr(1, length - 2));
  const std::string* phrase = m_pDictionary ? m_pDictionary->GetPhrase(m_Text) : nullptr;
  return toUtf16(phrase && !phrase->empty() ? *phrase : m_Text);
}

void SVGText::LayOut() {
  std::u16string words = GetDisplayString();
  ReadingOrder order(words);
  m_Quads.clear();
  m_runs.clear();
  m_Quads.reserve(words.size() * size_t(m_pFont->NumLayers()));
  int lines = 0;
  Vector2 heightOfNine(0);
  for (int layer = 0; layer < m_pFont->NumLayers(); layer++) {
    if (m_pFont->GetLayer(layer).GetFontSize() <= 0) continue;
    TextSetter setter(*this, words, order, layer);
    setter.Set();
    lines = setter.GetLines();
    heightOfNine = setter.GetHeightOfNine();
  }
  PlaceBlock(lines, heightOfNine);
}

void SVGText::PlaceBlock(int lines, Vector2 heightOfNine) {
  Bounds bounds;
  for (const TextQuad& quad : m_Quads) {
    bounds.Include(quad.m_TopLeft);
    bounds.Include(quad.m_BotRight);
  }
  if (m_Quads.empty()) bounds.tl = bounds.br = Vector2(0);
  SetSize(bounds.br - bounds.tl);

  // Single lines stand by the "9", whatever letters they hold, so that words side by side have one base line.
  const bool isSingle =
      lines < 2 && heightOfNine != Vector2(0) && Kiv::EngineConfig::SVGTEXT_USE_FIXED_VERTICAL_ALIGNMENT;
  const float top = isSingle ? heightOfNine.x : bounds.tl.y;
  const float height = isSingle ? heightOfNine.y - heightOfNine.x : GetSize().y;
  const float spare = m_TextBoxSize.y - height;
  Vector2 shift(0, m_TextBoxOrigin.y - top);
  if (GetSVGSourceFormat() == eUIT) {
    shift += Vector2(m_TextBoxOrigin.x, spare * float(m_VertAlign) / 2);
  } else if (m_TextBoxType == SVGTextBox_Wrap && m_VertAlign == SVGTextAlignmentVert_Middle) {
    shift.y += std::max(spare / 2, 0.f);
  }
  for (TextQuad& quad : m_Quads) {
    quad.m_TopLeft += shift;
    quad.m_BotRight += shift;
  }
  m_AnchorYOffset = bounds.tl.y + shift.y;
  if (GetSVGSourceFormat() == eSVG) UpdateAlignment();
}
