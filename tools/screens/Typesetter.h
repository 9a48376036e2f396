#pragma once
#include <map>
#include <string>

namespace screens {

// Words as the game sets them: letter widths from the compiled fonts, line breaks, joined and reordered Arabic.
class Typesetter {
 public:
  // Reads the fonts that a folder holds. Throws SourceError.
  explicit Typesetter(const std::string& fontFolder);

  static constexpr float kLineStep = 1.1f;  // times the letter size

  struct Block {
    int lines = 0;
    float widest = 0;
    bool brokenWord = false;  // a word was longer than the box
  };
  // Breaks a text (UTF-8) into lines no wider than `width`.
  Block Set(const std::string& text, const std::string& font, float size, float width) const;

 private:
  struct Font {
    std::map<char16_t, float> advances;  // for the letter size 1
    float space = 0;
  };
  static Font ReadFont(const std::string& path);
  float Measure(const std::u16string& line, const Font& font) const;

  std::map<std::string, Font> m_fonts;
};

}  // namespace screens
