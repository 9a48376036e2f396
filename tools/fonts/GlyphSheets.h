#pragma once
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "FontRecipes.h"
#include "Painting.h"
#include "Typeface.h"

// Draws the fonts of a recipe: for each a list of its layers, for each layer its measures, and one sheet of masks for
// all layers together, so that the game draws a text in one go.
//
// The game centres a line by its highest letter and by the height of its digits. So every letter of a font gets the
// same top, and the digits stand in the middle of their box: words with accents or tails then stand no higher or lower
// than others.
class GlyphSheets {
 public:
  GlyphSheets(const FontRecipes& recipes, const std::string& typefaces) : m_recipes(recipes), m_folder(typefaces) {}

  void Write(const FontRecipes::Font& font, const std::string& folder);

 private:
  struct Glyph {
    char32_t code;
    size_t source;  // the line of letters it comes from
    Typeface::Letter ink;
  };
  // What all letters of a font cover, in units above and below the middle of its digits; below by source of the
  // letters.
  struct Box {
    float middle = 0;  // of the digits, above the line on which letters stand
    int up = 0;
    std::vector<int> down;
  };
  struct Place {
    int left = 0, wide = 0, high = 0;  // in units, from the pen
    int x = 0, y = 0, w = 0, h = 0;    // on the sheet
  };
  struct Sheet {
    int x = 0, y = 0, row = 0, height = 0;
    std::vector<std::vector<Place>> places;  // by layer, then by glyph
  };

  const Typeface& Face(const FontRecipes::Font& font, size_t source);
  std::vector<Glyph> FindGlyphs(const FontRecipes::Font& font);
  Box MeasureBox(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs);

  Sheet Arrange(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs, const Box& box) const;
  void WriteSheet(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs, const Sheet& sheet, const Box& box,
                  const std::string& path);
  void Paint(cairo_t* painter, const Typeface& face, const Glyph& glyph, const FontRecipes::Layer& layer,
             const Place& place, const Box& box) const;
  std::string Describe(const std::string& font, const std::vector<Glyph>& glyphs, const Sheet& sheet, size_t layer,
                       const Box& box) const;

  const FontRecipes& m_recipes;
  std::string m_folder;
  std::map<std::string, std::unique_ptr<Typeface>> m_faces;
};
