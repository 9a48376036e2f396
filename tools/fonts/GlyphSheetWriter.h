#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "FontDefinitions.h"
#include "Painting.h"
#include "Typeface.h"

// Writes fonts: a list of the layers, a file with the glyph metrics of each layer, and one texture with the glyph masks
// of all layers, so that the game can draw a text in one batch.
//
// The game centres a line by its highest glyph and the height of its digits. Therefore all glyphs of a font have the
// same top, and the digits are centred in their box. Accents and descenders then do not shift a line.
class GlyphSheetWriter {
 public:
  GlyphSheetWriter(const FontDefinitions& definitions, const std::string& typefaceFolder)
      : m_definitions(definitions), m_folder(typefaceFolder) {}

  void Write(const FontDefinitions::Font& font, const std::string& folder);

 private:
  struct Glyph {
    char32_t code;
    size_t set;  // the index of its character set
    Typeface::GlyphMetrics metrics;
  };
  // The vertical extent of all glyphs of a font, in units from the centre of its digits.
  struct Extent {
    float centre = 0;  // of the digits, above the baseline
    int above = 0;
    std::vector<int> below;  // for each character set
  };
  struct GlyphRect {
    int left = 0, width = 0, height = 0;  // in units, relative to the pen
    int x = 0, y = 0, w = 0, h = 0;       // in pixels on the sheet
  };
  struct Sheet {
    int x = 0, y = 0, rowHeight = 0, height = 0;
    std::vector<std::vector<GlyphRect>> rects;  // by layer, then by glyph
  };

  const Typeface& Face(const FontDefinitions::Font& font, size_t set);
  std::vector<Glyph> FindGlyphs(const FontDefinitions::Font& font);
  Extent MeasureExtent(const FontDefinitions::Font& font, const std::vector<Glyph>& glyphs);

  Sheet Arrange(const FontDefinitions::Font& font, const std::vector<Glyph>& glyphs, const Extent& extent) const;
  void WriteSheet(const FontDefinitions::Font& font, const std::vector<Glyph>& glyphs, const Sheet& sheet,
                  const Extent& extent, const std::string& path);
  void Paint(cairo_t* painter, const Typeface& face, const Glyph& glyph, const FontDefinitions::Layer& layer,
             const GlyphRect& rect, const Extent& extent) const;
  std::string Describe(const std::string& font, const std::vector<Glyph>& glyphs, const Sheet& sheet, size_t layer,
                       const Extent& extent) const;

  const FontDefinitions& m_definitions;
  std::string m_folder;
  std::map<std::string, std::unique_ptr<Typeface>> m_faces;
};
