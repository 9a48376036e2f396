#include "GlyphSheetWriter.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "ToolFiles.h"

namespace {

constexpr int kUnits = 100;    // layer units per font size; the metrics are whole units
constexpr float kPixels = 64;  // per font size
constexpr int kSheetWidth = 4096;
constexpr int kLevels = 3;  // mip levels
constexpr int kGap = 1 << (kLevels - 1);
constexpr float kMargin = 1 / kPixels;  // around the outlines, for antialiasing

std::string capitalised(std::string word) {
  word[0] = char(word[0] - 'a' + 'A');
  return word;
}

std::string layerName(const FontDefinitions::Font& font, const FontDefinitions::Layer& layer) {
  return font.name + "_" + capitalised(layer.type);
}

}  // namespace

const Typeface& GlyphSheetWriter::Face(const FontDefinitions::Font& font, size_t set) {
  const std::string& own = m_definitions.characterSets[set].typeface;
  const std::string& name = own.empty() ? font.typeface : own;
  auto& face = m_faces[name];
  if (!face) face = std::make_unique<Typeface>(m_folder, name);
  return *face;
}

std::vector<GlyphSheetWriter::Glyph> GlyphSheetWriter::FindGlyphs(const FontDefinitions::Font& font) {
  std::vector<Glyph> glyphs;
  for (size_t set = 0; set < m_definitions.characterSets.size(); set++) {
    const Typeface& face = Face(font, set);
    const float scale = m_definitions.characterSets[set].scale;
    for (char32_t code : m_definitions.characterSets[set].codes) {
      if (!face.Has(code)) continue;
      const Typeface::GlyphMetrics metrics = face.Measure(code);
      if (metrics.right <= metrics.left) continue;  // the game needs no glyph for spaces
      glyphs.push_back({code,
                        set,
                        {metrics.advance * scale, metrics.left * scale, metrics.right * scale, metrics.bottom * scale,
                         metrics.top * scale}});
    }
  }
  return glyphs;
}

GlyphSheetWriter::Extent GlyphSheetWriter::MeasureExtent(const FontDefinitions::Font& font,
                                                         const std::vector<Glyph>& glyphs) {
  Extent extent;
  extent.centre = Face(font, 0).Measure(U'9').top / 2;
  extent.below.resize(m_definitions.characterSets.size());
  auto include = [](int& units, float distance) {
    units = std::max(units, int(std::ceil((distance + kMargin) * kUnits)));
  };
  for (auto& glyph : glyphs)
    for (auto& layer : font.layers) {
      include(extent.above, glyph.metrics.top - extent.centre + layer.grow - layer.down);
      include(extent.below[glyph.set], extent.centre - glyph.metrics.bottom + layer.grow + layer.down);
    }
  extent.above = extent.below[0] = std::max(extent.above, extent.below[0]);
  return extent;
}

void GlyphSheetWriter::Write(const FontDefinitions::Font& font, const std::string& folder) {
  const auto glyphs = FindGlyphs(font);
  const Extent extent = MeasureExtent(font, glyphs);
  const Sheet sheet = Arrange(font, glyphs, extent);
  WriteSheet(font, glyphs, sheet, extent, folder + "/" + font.name + ".pixels");

  std::ostringstream list;
  list << "<Font>\n<Properties fontScaling=\"1\" fontSpacing=\"1\" lineSpacing=\"1.1\"/>\n";
  for (size_t layer = 0; layer < font.layers.size(); layer++) {
    const std::string name = layerName(font, font.layers[layer]);
    writeCompiled(folder + "/" + name + ".xml", Describe(font.name, glyphs, sheet, layer, extent));
    list << "<FontLayer file=\"" << name << ".xml\" type=\"" << font.layers[layer].type << "\"/>\n";
  }
  list << "</Font>\n";
  writeCompiled(folder + "/" + font.name + ".xml", list.str());
  for (auto& [name, of] : m_definitions.aliases)
    if (of == font.name) writeCompiled(folder + "/" + name + ".xml", list.str());
}

GlyphSheetWriter::Sheet GlyphSheetWriter::Arrange(const FontDefinitions::Font& font, const std::vector<Glyph>& glyphs,
                                                  const Extent& extent) const {
  Sheet sheet{kGap, kGap, 0, 0, {}};
  for (auto& layer : font.layers) {
    auto& rects = sheet.rects.emplace_back();
    for (auto& glyph : glyphs) {
      GlyphRect rect;
      rect.left = int(std::floor((glyph.metrics.left - layer.grow - kMargin) * kUnits));
      rect.width = int(std::ceil((glyph.metrics.right + layer.grow + kMargin) * kUnits)) - rect.left;
      rect.height = extent.above + extent.below[glyph.set];
      // The game adds half a pixel to the size.
      rect.w = std::max(1, int(std::lround(float(rect.width) * kPixels / kUnits - .5f)));
      rect.h = std::max(1, int(std::lround(float(rect.height) * kPixels / kUnits - .5f)));
      if (sheet.x + rect.w + kGap > kSheetWidth) sheet.x = kGap, sheet.y += sheet.rowHeight + kGap, sheet.rowHeight = 0;
      rect.x = sheet.x, rect.y = sheet.y;
      sheet.x += rect.w + kGap, sheet.rowHeight = std::max(sheet.rowHeight, rect.h);
      rects.push_back(rect);
    }
  }
  sheet.height = (sheet.y + sheet.rowHeight + kGap + kGap - 1) / kGap * kGap;
  return sheet;
}

void GlyphSheetWriter::WriteSheet(const FontDefinitions::Font& font, const std::vector<Glyph>& glyphs,
                                  const Sheet& sheet, const Extent& extent, const std::string& path) {
  const Surface surface = makeSurface(kSheetWidth, sheet.height, CAIRO_FORMAT_A8);
  const Painter painter = paintOn(surface);
  cairo_set_line_join(painter.get(), CAIRO_LINE_JOIN_ROUND);
  cairo_set_antialias(painter.get(), CAIRO_ANTIALIAS_BEST);
  for (size_t layer = 0; layer < font.layers.size(); layer++) {
    cairo_push_group_with_content(painter.get(), CAIRO_CONTENT_ALPHA);
    cairo_set_source_rgba(painter.get(), 0, 0, 0, 1);
    for (size_t i = 0; i < glyphs.size(); i++)
      Paint(painter.get(), Face(font, glyphs[i].set), glyphs[i], font.layers[layer], sheet.rects[layer][i], extent);
    cairo_pop_group_to_source(painter.get());
    cairo_paint_with_alpha(painter.get(), font.layers[layer].strength);
  }
  PixelFile pixels = toPixels(surface);
  addLevels(pixels, kLevels);
  writePixels(pixels, path);
}

void GlyphSheetWriter::Paint(cairo_t* painter, const Typeface& face, const Glyph& glyph,
                             const FontDefinitions::Layer& layer, const GlyphRect& rect, const Extent& extent) const {
  const double scale = m_definitions.characterSets[glyph.set].scale;
  cairo_save(painter);
  // Converts font units to pixels, with the origin at the pen on the baseline.
  cairo_translate(painter, rect.x, rect.y);
  cairo_scale(painter, (rect.w + .5) / rect.width * kUnits, (rect.h + .5) / rect.height * kUnits);
  cairo_translate(painter, -double(rect.left) / kUnits,
                  double(extent.above) / kUnits + double(extent.centre + layer.down));
  cairo_scale(painter, scale, scale);
  face.AddOutline(glyph.code, painter);
  cairo_set_line_width(painter, 2 * layer.grow / scale);
  cairo_fill_preserve(painter);
  if (layer.grow > 0) cairo_stroke_preserve(painter);
  cairo_new_path(painter);
  cairo_restore(painter);
}

std::string GlyphSheetWriter::Describe(const std::string& font, const std::vector<Glyph>& glyphs, const Sheet& sheet,
                                       size_t layer, const Extent& extent) const {
  std::ostringstream out;
  out << "<Layer>\n<Header><Bitmap Count=\"1\" File=\"" << font << "\"/><Stats Entries=\"" << glyphs.size()
      << "\"/></Header>\n";
  for (size_t i = 0; i < glyphs.size(); i++) {
    auto& [code, set, metrics] = glyphs[i];
    auto& rect = sheet.rects[layer][i];
    if (i == 0 || glyphs[i - 1].set != set)
      out << (i ? "</Font>\n" : "") << "<Font Index=\"" << set << "\" BitmapIndex=\"0\" BitmapWidth=\"" << kSheetWidth
          << "\" BitmapHeight=\"" << sheet.height << "\">\n";
    out << "<Char C=\"" << uint32_t(code) << "\" W=\"" << std::lround(metrics.advance * kUnits) << "\" H=\"" << kUnits
        << "\" OX=\"" << rect.left << "\" OY=\"" << kUnits / 2 - extent.above << "\" BX=\"" << rect.x << "\" BY=\""
        << rect.y << "\" BW=\"" << rect.w << "\" BH=\"" << rect.h << "\" SX=\"" << rect.width << "\" SY=\""
        << rect.height << "\"/>\n";
  }
  out << "</Font>\n</Layer>\n";
  return out.str();
}
