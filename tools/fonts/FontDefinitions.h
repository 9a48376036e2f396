#pragma once
#include <string>
#include <utility>
#include <vector>

// The content of a .fonts source. All lengths are fractions of the font size.
struct FontDefinitions {
  struct Layer {
    std::string type;  // shadow, stroke or fill
    float grow = 0, down = 0, strength = 1;
  };
  struct Font {
    std::string name, typeface;
    std::vector<Layer> layers;
  };
  struct CharacterSet {
    std::string typeface;  // "" means that of the font
    float scale = 1;
    std::vector<char32_t> codes;
  };

  std::vector<Font> fonts;
  std::vector<std::pair<std::string, std::string>> aliases;  // an alias and the font that it stands for
  std::vector<CharacterSet> characterSets;

  // Throws SourceError.
  void Read(const std::string& path);
};
