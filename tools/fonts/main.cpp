#include <iostream>

#include "GlyphSheetWriter.h"

namespace {

const char* kUsage = R"(fontc SOURCE OUT [TYPEFACES]

Draws the fonts of a .fonts source: OUT/FONT.xml, OUT/FONT.pixels with the glyph masks, and an XML file with the metrics of
each layer. TYPEFACES is the folder of the installed typefaces, by default /usr/share/fonts.
)";

}  // namespace

int main(int count, char** words) {
  if (count < 3 || count > 4) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    FontDefinitions definitions;
    definitions.Read(words[1]);
    GlyphSheetWriter sheets(definitions, count > 3 ? words[3] : "/usr/share/fonts");
    for (auto& font : definitions.fonts) sheets.Write(font, words[2]);
    return 0;
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
