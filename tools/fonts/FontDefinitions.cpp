#include "FontDefinitions.h"

#include <algorithm>
#include <charconv>
#include <cstdint>

#include "engine/base/SourceLines.h"

namespace {

float fraction(const SourceLine& line, const char* key, float otherwise) {
  auto text = line.Find(key);
  if (!text) return otherwise;
  float value = 0;
  auto [end, error] = std::from_chars(text->data(), text->data() + text->size(), value);
  if (error != std::errc() || end != text->data() + text->size())
    throw SourceError(line, std::string(key) + " should be a number, not \"" + *text + "\"");
  return value;
}

// Reads a code range such as "20-7E", or a single code such as "2212".
std::pair<char32_t, char32_t> codeRange(const SourceLine& line, const std::string& text) {
  uint32_t first = 0, last = 0;
  const char* end = text.data() + text.size();
  auto [dash, error] = std::from_chars(text.data(), end, first, 16);
  last = first;
  bool isValid = error == std::errc();
  if (isValid && dash != end) {
    auto [rest, secondError] = std::from_chars(dash + 1, end, last, 16);
    isValid = *dash == '-' && secondError == std::errc() && rest == end;
  }
  if (!isValid || last < first || last > 0xFFFF)
    throw SourceError(line, "\"" + text + "\" is not a range of characters such as 20-7E");
  return {first, last};
}

FontDefinitions::Font readFont(const SourceLine& line) {
  FontDefinitions::Font font{line.Argument(0, "a name"), line.Argument(1, "a typeface"), {}};
  for (auto& layer : line.body) {
    const std::string& type = layer.Argument(0, "shadow, stroke or fill");
    if (layer.word != "layer" || (type != "shadow" && type != "stroke" && type != "fill"))
      throw SourceError(layer, "expected layer shadow, layer stroke or layer fill");
    font.layers.push_back(
        {type, fraction(layer, "grow", 0), fraction(layer, "down", 0), fraction(layer, "strength", 1)});
  }
  if (font.layers.empty()) throw SourceError(line, font.name + " has no layers");
  return font;
}

}  // namespace

void FontDefinitions::Read(const std::string& path) {
  for (auto& line : readSourceFile(path)) {
    if (line.word == "font") {
      fonts.push_back(readFont(line));
    } else if (line.word == "copy") {
      const std::string& of = line.Argument(1, "the font that it copies");
      if (std::none_of(fonts.begin(), fonts.end(), [&](const Font& font) { return font.name == of; }))
        throw SourceError(line, "no font above is called \"" + of + "\"");
      aliases.push_back({line.arguments[0], of});
    } else if (line.word == "letters") {
      CharacterSet set{line.Get("typeface"), fraction(line, "scale", 1), {}};
      for (auto& range : line.arguments) {
        auto [first, last] = codeRange(line, range);
        for (char32_t code = first; code <= last; code++) set.codes.push_back(code);
      }
      characterSets.push_back(std::move(set));
    } else {
      throw SourceError(line, "\"" + line.word + "\" is not allowed here; expected font, copy or letters");
    }
  }
  if (characterSets.size() > 4) throw SourceError(path, 0, "a font can have at most four sets of letters");
}
