#pragma once
#include <map>
#include <string>

namespace screens {

// Measures texts as the game lays them out: with the widths of the compiled fonts, line breaks and joined Arabic.
class TextMeasurer {
 public:
  // Reads all fonts of a folder. Throws SourceError.
  explicit TextMeasurer(const std::string& fontFolder);

  static constexpr float kLineHeight = 1.1f;  // as a factor of the font size

  struct Size {
    int lines = 0;
    float width = 0;
    bool hasBrokenWord = false;  // a word was wider than the box
  };
  // Breaks a text (UTF-8) into lines no wider than `width`.
  Size Measure(const std::string& text, const std::string& font, float size, float width) const;

 private:
  struct Font {
    std::map<char16_t, float> advances;  // for the font size 1
    float space = 0;
  };
  static Font ReadFont(const std::string& path);
  static float MeasureLine(const std::u16string& line, const Font& font);

  std::map<std::string, Font> m_fonts;
};

}  // namespace screens
