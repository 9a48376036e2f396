#include <algorithm>
#include <span>

#include "Kiv/SVG/DictionaryManager.h"
#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/ReadingOrder.h"
#include "Kiv/SVG/SVGText.h"
#include "core/framework/EngineConfig.h"
#include "engine/files/Codecs.h"

// Sets a text in the letters of one font layer. First a pen walks along it and finds where the lines end: a word that
// does not fit goes to the next one. Then every letter is put where its line has it.
class TextSetter {
 public:
  TextSetter(SVGText& text, const std::u16string& words, ReadingOrder& order, int layer)
      : m_text(text),
        m_words(words),
        m_order(order),
        m_layerNumber(layer),
        m_layer(text.m_pFont->GetLayer(layer)),
        m_letters(m_layer.GetLetters()),
        m_measures(m_layer.GetSheet().GetMeasures()),
        m_scale(text.m_FontSize / float(m_layer.GetFontSize()) * text.m_pFont->GetFontScaling()),
        m_step(m_scale * text.m_pFont->GetFontSpacing() * text.m_Spacing),
        m_blankStep(m_step * m_measures.spaceWidth),
        m_lineStep(m_scale * m_measures.lineHeight * text.m_pFont->GetLineSpacing()),
        m_widest(text.m_TextBoxType == SVGTextBox_Wrap ? text.m_TextBoxSize.x : 1e9f) {}

  // Writes the letters behind the first `filled` ones of the text and returns how many there are then. The bounds grow
  // round them.
  size_t Set(size_t filled, SVGEntity::Bounds& bounds) {
    BreakLines();
    size_t begin = 0, textBegin = 0;
    for (const Line& line : s_lines) {
      const std::span places = std::span(s_places).subspan(begin, line.end - begin);
      if (m_order.IsNeeded()) Arrange(places, textBegin, line.textEnd);
      PlaceLetters(places, line, m_text.m_Quads.data() + filled + begin, bounds);
      begin = line.end;
      textBegin = line.textEnd;
    }
    AddRuns(filled, begin);
    return filled + begin;
  }

  bool IsOneLine() const { return s_lines.size() < 2; }
  // Where the "9" of the first line begins and ends, by which single lines stand.
  Vector2 GetHeightOfNine() const {
    const FontLayer::Letter* nine = m_letters.Find(u'9');
    return nine ? m_scale * Vector2(nine->place[1], nine->place[3]) : Vector2(0);
  }

 private:
  static constexpr char16_t kHardBlank = u'\u00A0';
  static constexpr float kBreakStep = 1.5f;  // a line feed leaves more room than a full line does

  struct Place {
    const FontLayer::Letter* letter;
    float x;        // of the pen, from the line's begin
    uint32_t unit;  // of the text
  };
  struct Line {
    size_t end, textEnd;  // behind its last letter, and behind its last unit of the text
    float width, y;
  };
  // What the pen remembers of its way. Letters count from the text's begin.
  struct Pen {
    float x = 0;
    size_t line = 0;  // first letter of the line, and of the word at its end
    size_t word = 0;
    size_t wordUnit = 0;
    float wordX = 0, endOfWords = 0;  // where that word begins, and where the one before it ended
  };

  // How far a letter moves the pen, in the layer's own units.
  float WidthOf(const FontLayer::Letter& letter, char16_t c) const {
    const SVGTextFixedWidth fixed = m_text.m_FixedWidth;
    if (fixed == SVGTextFixedWidth_None) return letter.width;
    return fixed == SVGTextFixedWidth_All || (c >= u'0' && c <= u'9') ? m_measures.digitWidth : letter.width;
  }

  void BreakLines() {
    s_lines.clear();
    m_lineY = 0;
    if (s_places.size() < m_words.size()) s_places.resize(m_words.size());
    // Copies, which the compiler need not fetch again for every letter.
    const FontLayer::Letters letters = m_letters;
    const std::u16string_view words = m_words;
    const float scale = m_step, widest = m_widest;
    const bool hasFixed = m_text.m_FixedWidth != SVGTextFixedWidth_None;
    Place* const places = s_places.data();
    size_t count = 0;
    Pen pen;
    for (size_t i = 0; i < words.size(); i++) {
      const char16_t c = words[i];
      switch (c) {
        case u' ':
        case kHardBlank:
          pen.endOfWords = pen.x;
          pen.x += m_blankStep;
          pen.wordX = pen.x, pen.word = count, pen.wordUnit = i + 1;
          continue;
        case u'\n':
        case u'\r':
          EndLine(count, i, pen.x, kBreakStep);
          pen = {.line = count, .word = count};
          continue;
        case ReadingOrder::kNoLetter:
          continue;
      }
      const FontLayer::Letter* letter = letters.Find(c);
      if (!letter) continue;
      const float width = hasFixed ? WidthOf(*letter, c) : letter->width, step = width * scale;
      if (pen.x + step > widest) pen = MakeRoom(pen, count, i, step);
      places[count++] = {letter, hasFixed ? pen.x + (width - letter->width) / 2 : pen.x, uint32_t(i)};
      pen.x += step;
    }
    EndLine(count, m_words.size(), pen.x, 0);
  }

  // The word goes to the next line; one that fills the line is broken. A letter that is wider than the box stands
  // alone.
  Pen MakeRoom(Pen pen, size_t count, size_t unit, float step) {
    if (pen.word > pen.line) {
      EndLine(pen.word, pen.wordUnit, pen.endOfWords, 1);
      for (size_t i = pen.word; i < count; i++) s_places[i].x -= pen.wordX;
      pen = {.x = pen.x - pen.wordX, .line = pen.word, .word = pen.word};
    }
    if (pen.x + step > m_widest && count > pen.line) {
      EndLine(count, unit, pen.x, 1);
      pen = {.line = count, .word = count};
    }
    return pen;
  }

  // The next line lies `steps` lines below.
  void EndLine(size_t end, size_t textEnd, float width, float steps) {
    s_lines.push_back({end, textEnd, width, m_lineY});
    m_lineY += m_lineStep * steps;
  }

  // Puts the letters of a line into the order in which they are read. Blanks at its end take no room.
  void Arrange(std::span<Place> places, size_t begin, size_t end) {
    while (end > begin && m_words[end - 1] == u' ') end--;
    float x = 0;
    for (const int unit : m_order.Arrange(begin, end)) {
      const char16_t c = m_words[size_t(unit)];
      if (c == u' ' || c == kHardBlank) x += m_blankStep;
      const auto place = std::lower_bound(places.begin(), places.end(), uint32_t(unit),
                                          [](const Place& one, uint32_t u) { return one.unit < u; });
      if (place == places.end() || place->unit != uint32_t(unit)) continue;
      const float width = WidthOf(*place->letter, c);
      place->x = x + (width - place->letter->width) / 2;
      x += width * m_step;
    }
  }

  // Aligns a line within the box, or round the text's own place.
  void PlaceLetters(std::span<const Place> places, const Line& line, SVGText::TextQuad* quad,
                    SVGEntity::Bounds& bounds) const {
    const Vector2 box = m_text.m_TextBoxSize;
    const float squeeze = m_text.m_TextBoxType == SVGTextBox_Fit && line.width > box.x ? box.x / line.width : 1;
    const float across = float(m_text.m_HorzAlign) / 2, down = float(m_text.m_VertAlign) / 2;
    const bool isInBox = m_text.GetSVGSourceFormat() == eUIT;
    const float left = ((isInBox ? box.x : 0) - line.width * squeeze) * across;
    const float top = line.y - (isInBox ? 0 : m_lineStep * down);
    const Four scale{m_scale * squeeze, m_scale, m_scale * squeeze, m_scale};
    Four low = toFour(bounds.tl, bounds.tl), high = toFour(bounds.br, bounds.br);
    for (const Place& place : places) {
      const float x = left + place.x * squeeze;
      const Four at = Four{x, top, x, top} + place.letter->place * scale;
      *quad++ = {at, place.letter->picture};
      low = lowest(low, at), high = highest(high, at);
    }
    bounds = {{low[0], low[1]}, {high[2], high[3]}};
  }

  // Letters in a row on the same picture are drawn together.
  void AddRuns(size_t filled, size_t count) const {
    if (m_layer.GetSheet().GetPictureCount() < 2) count = std::min<size_t>(count, 1);  // the first tells for all
    int picture = -1;
    for (size_t i = 0; i < count; i++) {
      if (s_places[i].letter->pictureIndex == picture) continue;
      picture = s_places[i].letter->pictureIndex;
      m_text.m_runs.push_back({m_layer.GetFontTexture(picture), m_layerNumber, filled + i});
    }
  }

  SVGText& m_text;
  const std::u16string& m_words;
  ReadingOrder& m_order;
  const int m_layerNumber;
  const FontLayer& m_layer;
  const FontLayer::Letters m_letters;
  const GlyphSheet::Measures& m_measures;
  const float m_scale, m_step, m_blankStep, m_lineStep, m_widest;
  float m_lineY = 0;

  // One text is set after the other, so all use the same room.
  static inline std::vector<Place> s_places;  // old beyond the letters of this text
  static inline std::vector<Line> s_lines;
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
  m_runs.clear();
  m_Quads.resize(words.size() * size_t(m_pFont->NumLayers()));
  size_t filled = 0;
  bool isOneLine = true;
  Vector2 heightOfNine(0);
  Bounds bounds;
  for (int layer = 0; layer < m_pFont->NumLayers(); layer++) {
    if (m_pFont->GetLayer(layer).GetFontSize() <= 0) continue;
    TextSetter setter(*this, words, order, layer);
    filled = setter.Set(filled, bounds);
    isOneLine = setter.IsOneLine();
    heightOfNine = setter.GetHeightOfNine();
  }
  m_Quads.resize(filled);
  if (m_Quads.empty()) bounds.tl = bounds.br = Vector2(0);
  PlaceBlock(bounds, isOneLine, heightOfNine);
}

void SVGText::PlaceBlock(const Bounds& bounds, bool isOneLine, Vector2 heightOfNine) {
  SetSize(bounds.br - bounds.tl);

  // Single lines stand by the "9", whatever letters they hold, so that words side by side have one base line.
  const bool isSingle =
      isOneLine && heightOfNine != Vector2(0) && Kiv::EngineConfig::SVGTEXT_USE_FIXED_VERTICAL_ALIGNMENT;
  const float top = isSingle ? heightOfNine.x : bounds.tl.y;
  const float height = isSingle ? heightOfNine.y - heightOfNine.x : GetSize().y;
  const float spare = m_TextBoxSize.y - height;
  Vector2 shift(0, m_TextBoxOrigin.y - top);
  if (GetSVGSourceFormat() == eUIT) {
    shift += Vector2(m_TextBoxOrigin.x, spare * float(m_VertAlign) / 2);
  } else if (m_TextBoxType == SVGTextBox_Wrap && m_VertAlign == SVGTextAlignmentVert_Middle) {
    shift.y += std::max(spare / 2, 0.f);
  }
  for (TextQuad& quad : m_Quads) quad.m_Place += toFour(shift, shift);
  m_AnchorYOffset = bounds.tl.y + shift.y;
  if (GetSVGSourceFormat() == eSVG) UpdateAlignment();
}
