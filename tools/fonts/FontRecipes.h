#pragma once
#include <string>
#include <utility>
#include <vector>

// What a .fonts source asks for. Sizes are shares of the letter size.
struct FontRecipes {
  struct Layer {
    std::string type;  // shadow, stroke or fill
    float grow = 0, down = 0, strength = 1;
  };
  struct Font {
    std::string name, file;
    std::vector<Layer> layers;
  };
  struct Letters {
    std::string file;  // "": the font's own
    float scale = 1;
    std::vector<char32_t> codes;
  };

  std::vector<Font> fonts;
  std::vector<std::pair<std::string, std::string>> copies;  // a further name and the font it stands for
  std::vector<Letters> letters;

  // Throws SourceError.
  void Read(const std::string& path);
};
