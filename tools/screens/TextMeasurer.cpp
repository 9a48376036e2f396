/*
 * Measures how a text breaks into lines in a box, with letter widths read from XML fonts. The
 * constructor fills m_fonts, and Measure then only reads it while it gathers characters into words
 * and words into lines. Candidate lines go through MeasureLine, which shapes Arabic before it adds
 * up the widths, so breaks depend on the joined letters. Widths are kept for font size 1: Measure
 * divides the box by the size and multiplies each line width by it again.
 */
#include "TextMeasurer.h"

#include <algorithm>
#include <filesystem>
#include <fribidi.h>
#include <pugixml.hpp>

#include "engine/base/SourceLines.h"
#include "engine/files/Codecs.h"

namespace screens {
namespace {

// Joins the Arabic letters of a line and reorders them as they are drawn.
std::u16string shapeText(const std::u16string& line) {
  if (std::none_of(line.begin(), line.end(), [](char16_t c) { return c >= 0x590 && c < 0x900; })) return line;
  const std::u32string characters(line.begin(), line.end());
  std::u32string joined(line.size(), 0);
  FriBidiParType direction = FRIBIDI_PAR_ON;
  fribidi_log2vis(reinterpret_cast<const FriBidiChar*>(characters.data()), FriBidiStrIndex(characters.size()),
                  &direction, reinterpret_cast<FriBidiChar*>(joined.data()), nullptr, nullptr, nullptr);
  std::erase(joined, char32_t(0xFEFF));  // fills the gaps that ligatures leave
  return {joined.begin(), joined.end()};
}

pugi::xml_document load(const std::string& path) {
  pugi::xml_document document;
  if (!document.load_file(path.c_str())) throw SourceError(path, 0, "is not a compiled font");
  return document;
}

}  // namespace

TextMeasurer::TextMeasurer(const std::string& fontFolder) {
  for (auto& file : std::filesystem::directory_iterator(fontFolder)) {
    // The file name without its extension becomes the font name that Measure looks up. If a list
    // has several "fill" layers, the last one stays.
    if (file.path().extension() != ".xml") continue;
    const pugi::xml_document list = load(file.path());
    for (auto layer : list.child("Font").children("FontLayer"))
      if (std::string(layer.attribute("type").value()) == "fill")
        m_fonts[file.path().stem()] = ReadFont(fontFolder + "/" + layer.attribute("file").value());
  }
}

TextMeasurer::Font TextMeasurer::ReadFont(const std::string& path) {
  const pugi::xml_document layer = load(path);
  Font font;
  float widest = 0;
  for (auto letters : layer.child("Layer").children("Font"))
    for (auto letter : letters.children("Char")) {
      // A missing H counts as 1, so the division has a divisor. W 30 and H 60 give an advance of
      // 0.5.
      const float advance = letter.attribute("W").as_float() / letter.attribute("H").as_float(1);
      const auto code = char16_t(letter.attribute("C").as_int());
      font.advances.emplace(code, advance);
      if (code < 128 && std::isalnum(code)) widest = std::max(widest, advance);
    }
  font.space = widest / 3;
  return font;
}

float TextMeasurer::MeasureLine(const std::u16string& line, const Font& font) {
  float total = 0;
  for (char16_t c : shapeText(line)) {
    // Spaces take the computed width even if the font has a glyph for them. Other characters that
    // the font lacks count as wide as '%', or as nothing when that is missing too.
    auto letter = font.advances.find(c);
    if (c == u' ' || c == u'\u00a0')
      total += font.space;
    else if (letter != font.advances.end() || (letter = font.advances.find(u'%')) != font.advances.end())
      total += letter->second;
  }
  return total;
}

TextMeasurer::Size TextMeasurer::Measure(const std::string& text, const std::string& fontName, float size,
                                         float width) const {
  auto known = m_fonts.find(fontName);
  // Unknown fonts fall back to "Debug"; at() throws std::out_of_range if the folder had no such
  // font.
  const Font& font = known == m_fonts.end() ? m_fonts.at("Debug") : known->second;
  const float maxWidth = width / size;
  Size result;
  std::u16string line, word;
  // Trailing spaces go before measuring, so a space at a break adds no width. Empty lines count:
  // "a\n\nb" has three lines.
  auto endLine = [&] {
    while (!line.empty() && line.back() == u' ') line.pop_back();
    result.lines++;
    result.width = std::max(result.width, MeasureLine(line, font) * size);
    line.clear();
  };
  auto endWord = [&] {
    if (!line.empty() && MeasureLine(line + word, font) > maxWidth) endLine();
    // A word that is wider than the box is broken between characters.
    while (MeasureLine(word, font) > maxWidth && word.size() > 1) {
      // At least one character is taken each time, so the loop ends even in a box narrower than a
      // letter.
      size_t fits = word.size();
      while (fits > 1 && MeasureLine(word.substr(0, fits), font) > maxWidth) fits--;
      line = word.substr(0, fits);
      word.erase(0, fits);
      result.hasBrokenWord = true;
      endLine();
    }
    line += word;
    word.clear();
  };
  for (char16_t c : toUtf16(text)) {
    if (c != u' ' && c != u'\n') {
      word += c;
      continue;
    }
    endWord();
    if (c == u'\n')
      endLine();
    else if (!line.empty())
      line += c;
  }
  endWord();
  endLine();
  return result;
}

}  // namespace screens
