#include "GlyphSheets.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

#include "engine/base/SourceLines.h"

namespace {

constexpr int kUnits = 100;    // measures are whole numbers; this many make the letter size
constexpr float kPixels = 64;  // drawn for the letter size
constexpr int kSheetWidth = 4096;
constexpr int kLevels = 3;  // small texts take a quarter of the size
constexpr int kGap = 1 << (kLevels - 1);
constexpr float kMargin = 1 / kPixels;  // round the ink, for soft edges

std::string titled(std::string word) {
  word[0] = char(word[0] - 'a' + 'A');
  return word;
}

std::string layerName(const FontRecipes::Font& font, const FontRecipes::Layer& layer) {
  return font.name + "_" + titled(layer.type);
}

void writeText(const std::string& path, const std::string& text) {
  std::ofstream out(path, std::ios::binary);
  out << text;
  if (!out.flush()) throw SourceError(path, 0, "cannot be written");
}

}  // namespace

const Typeface& GlyphSheets::Face(const FontRecipes::Font& font, size_t source) {
  const std::string& file = m_recipes.letters[source].file.empty() ? font.file : m_recipes.letters[source].file;
  auto& face = m_faces[file];
  if (!face) face = std::make_unique<Typeface>(m_folder, file);
  return *face;
}

std::vector<GlyphSheets::Glyph> GlyphSheets::FindGlyphs(const FontRecipes::Font& font) {
  std::vector<Glyph> glyphs;
  for (size_t source = 0; source < m_recipes.letters.size(); source++) {
    const Typeface& face = Face(font, source);
    const float scale = m_recipes.letters[source].scale;
    for (char32_t code : m_recipes.letters[source].codes) {
      if (!face.Has(code)) continue;
      const Typeface::Letter ink = face.Measure(code);
      if (ink.right <= ink.left) continue;  // the game knows blanks by itself
      glyphs.push_back(
          {code,
           source,
           {ink.advance * scale, ink.left * scale, ink.right * scale, ink.bottom * scale, ink.top * scale}});
    }
  }
  return glyphs;
}

GlyphSheets::Box GlyphSheets::MeasureBox(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs) {
  Box box;
  box.middle = Face(font, 0).Measure(U'9').top / 2;
  box.down.resize(m_recipes.letters.size());
  auto widen = [](int& units, float share) { units = std::max(units, int(std::ceil((share + kMargin) * kUnits))); };
  for (auto& glyph : glyphs)
    for (auto& layer : font.layers) {
      widen(box.up, glyph.ink.top - box.middle + layer.grow - layer.down);
      widen(box.down[glyph.source], box.middle - glyph.ink.bottom + layer.grow + layer.down);
    }
  box.up = box.down[0] = std::max(box.up, box.down[0]);
  return box;
}

void GlyphSheets::Write(const FontRecipes::Font& font, const std::string& folder) {
  const auto glyphs = FindGlyphs(font);
  const Box box = MeasureBox(font, glyphs);
  const Sheet sheet = Arrange(font, glyphs, box);
  WriteSheet(font, glyphs, sheet, box, folder + "/" + font.name + ".pixels");

  std::ostringstream list;
  list << "<Font>\n<Properties fontScaling=\"1\" fontSpacing=\"1\" lineSpacing=\"1.1\"/>\n";
  for (size_t layer = 0; layer < font.layers.size(); layer++) {
    const std::string name = layerName(font, font.layers[layer]);
    writeText(folder + "/" + name + ".xml", Describe(font.name, glyphs, sheet, layer, box));
    list << "<FontLayer file=\"" << name << ".xml\" type=\"" << font.layers[layer].type << "\"/>\n";
  }
  list << "</Font>\n";
  writeText(folder + "/" + font.name + ".xml", list.str());
  for (auto& [name, of] : m_recipes.copies)
    if (of == font.name) writeText(folder + "/" + name + ".xml", list.str());
}

GlyphSheets::Sheet GlyphSheets::Arrange(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs,
                                        const Box& box) const {
  Sheet sheet{kGap, kGap, 0, 0, {}};
  for (auto& layer : font.layers) {
    auto& places = sheet.places.emplace_back();
    for (auto& glyph : glyphs) {
      Place place;
      place.left = int(std::floor((glyph.ink.left - layer.grow - kMargin) * kUnits));
      place.wide = int(std::ceil((glyph.ink.right + layer.grow + kMargin) * kUnits)) - place.left;
      place.high = box.up + box.down[glyph.source];
      // The game draws half a pixel more than it is told.
      place.w = std::max(1, int(std::lround(float(place.wide) * kPixels / kUnits - .5f)));
      place.h = std::max(1, int(std::lround(float(place.high) * kPixels / kUnits - .5f)));
      if (sheet.x + place.w + kGap > kSheetWidth) sheet.x = kGap, sheet.y += sheet.row + kGap, sheet.row = 0;
      place.x = sheet.x, place.y = sheet.y;
      sheet.x += place.w + kGap, sheet.row = std::max(sheet.row, place.h);
      places.push_back(place);
    }
  }
  sheet.height = (sheet.y + sheet.row + kGap + kGap - 1) / kGap * kGap;
  return sheet;
}

void GlyphSheets::WriteSheet(const FontRecipes::Font& font, const std::vector<Glyph>& glyphs, const Sheet& sheet,
                             const Box& box, const std::string& path) {
  const Surface surface = makeSurface(kSheetWidth, sheet.height, CAIRO_FORMAT_A8);
  const Painter painter = paintOn(surface);
  cairo_set_line_join(painter.get(), CAIRO_LINE_JOIN_ROUND);
  cairo_set_antialias(painter.get(), CAIRO_ANTIALIAS_BEST);
  for (size_t layer = 0; layer < font.layers.size(); layer++) {
    cairo_push_group_with_content(painter.get(), CAIRO_CONTENT_ALPHA);
    cairo_set_source_rgba(painter.get(), 0, 0, 0, 1);
    for (size_t i = 0; i < glyphs.size(); i++)
      Paint(painter.get(), Face(font, glyphs[i].source), glyphs[i], font.layers[layer], sheet.places[layer][i], box);
    cairo_pop_group_to_source(painter.get());
    cairo_paint_with_alpha(painter.get(), font.layers[layer].strength);
  }
  PixelFile picture = toPixels(surface);
  addLevels(picture, kLevels);
  writePixels(picture, path);
}

void GlyphSheets::Paint(cairo_t* painter, const Typeface& face, const Glyph& glyph, const FontRecipes::Layer& layer,
                        const Place& place, const Box& box) const {
  const double letter = m_recipes.letters[glyph.source].scale;
  cairo_save(painter);
  // From letter sizes to pixels; the pen stands at 0, 0 on the line below the letters.
  cairo_translate(painter, place.x, place.y);
  cairo_scale(painter, (place.w + .5) / place.wide * kUnits, (place.h + .5) / place.high * kUnits);
  cairo_translate(painter, -double(place.left) / kUnits, double(box.up) / kUnits + double(box.middle + layer.down));
  cairo_scale(painter, letter, letter);
  face.AddOutline(glyph.code, painter);
  cairo_set_line_width(painter, 2 * layer.grow / letter);
  cairo_fill_preserve(painter);
  if (layer.grow > 0) cairo_stroke_preserve(painter);
  cairo_new_path(painter);
  cairo_restore(painter);
}

std::string GlyphSheets::Describe(const std::string& font, const std::vector<Glyph>& glyphs, const Sheet& sheet,
                                  size_t layer, const Box& box) const {
  std::ostringstream out;
  out << "<Layer>\n<Header><Bitmap Count=\"1\" File=\"" << font << "\"/><Stats Entries=\"" << glyphs.size()
      << "\"/></Header>\n";
  for (size_t i = 0; i < glyphs.size(); i++) {
    auto& [code, source, ink] = glyphs[i];
    auto& place = sheet.places[layer][i];
    if (i == 0 || glyphs[i - 1].source != source)
      out << (i ? "</Font>\n" : "") << "<Font Index=\"" << source << "\" BitmapIndex=\"0\" BitmapWidth=\""
          << kSheetWidth << "\" BitmapHeight=\"" << sheet.height << "\">\n";
    out << "<Char C=\"" << uint32_t(code) << "\" W=\"" << std::lround(ink.advance * kUnits) << "\" H=\"" << kUnits
        << "\" OX=\"" << place.left << "\" OY=\"" << kUnits / 2 - box.up << "\" BX=\"" << place.x << "\" BY=\""
        << place.y << "\" BW=\"" << place.w << "\" BH=\"" << place.h << "\" SX=\"" << place.wide << "\" SY=\""
        << place.high << "\"/>\n";
  }
  out << "</Font>\n</Layer>\n";
  return out.str();
}
