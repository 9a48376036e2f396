#include <filesystem>
#include <iostream>

#include "GlyphSheets.h"

namespace {

const char* kUsage = R"(fontc RECIPE OUT [TYPEFACES]

Draws the fonts of a .fonts source into glyph sheets: OUT/FONT.xml, OUT/FONT.pixels with the masks of all letters, and for
each layer an XML file with the measures. TYPEFACES is where the installed typefaces lie, /usr/share/fonts.
)";

}  // namespace

int main(int count, char** words) {
  if (count < 3 || count > 4) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    FontRecipes recipes;
    recipes.Read(words[1]);
    std::filesystem::create_directories(words[2]);
    GlyphSheets sheets(recipes, count > 3 ? words[3] : "/usr/share/fonts");
    for (auto& font : recipes.fonts) sheets.Write(font, words[2]);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
