#include "TexturePage.h"

#define STB_RECT_PACK_IMPLEMENTATION
#include <algorithm>
#include <filesystem>
#include <fstream>
#include <stb/stb_rect_pack.h>

namespace {

constexpr int kWidth = 2048, kTallest = 4096;  // every card can take these
constexpr int kWhite = 32;

int widthOf(const Surface& surface) { return cairo_image_surface_get_width(surface.get()); }
int heightOf(const Surface& surface) { return cairo_image_surface_get_height(surface.get()); }

Surface paintWhite() {
  const Surface surface = makeSurface(kWhite, kWhite);
  const Painter painter = paintOn(surface);
  cairo_set_source_rgb(painter.get(), 1, 1, 1);
  cairo_paint(painter.get());
  return surface;
}

uint32_t* rowOf(const Surface& surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                     size_t(y) * size_t(cairo_image_surface_get_stride(surface.get())));
}

// Copies a picture onto a texture and its edge pixels into the gap around it.
void place(const Surface& picture, const Surface& texture, int left, int top, int gap) {
  cairo_surface_flush(picture.get());
  const int width = widthOf(picture), height = heightOf(picture);
  for (int y = -gap; y < height + gap; y++) {
    const uint32_t* from = rowOf(picture, std::clamp(y, 0, height - 1));
    uint32_t* to = rowOf(texture, top + y) + left;
    std::fill(to - gap, to, from[0]);
    std::copy(from, from + width, to);
    std::fill(to + width, to + width + gap, from[width - 1]);
  }
}

}  // namespace

TexturePage::TexturePage(const ArtRecipes::Page& recipe, const Drawings& drawings)
    : m_recipe(recipe), m_gap(1 << (recipe.levels - 1)) {
  Take(drawings);
  AddAliases();
  Arrange();
}

void TexturePage::Take(const Drawings& drawings) {
  std::vector<bool> used(m_recipe.sizes.size());
  for (auto& source : m_recipe.sources) {
    const auto names = drawings.Below(source);
    if (names.empty()) throw SourceError(m_recipe.line, "there is no drawing in \"" + source + "\"");
    for (auto& name : names) {
      int size = 0;
      for (size_t i = 0; i < used.size(); i++)
        if (fitsPattern(name, m_recipe.sizes[i].first)) size = m_recipe.sizes[i].second, used[i] = true;
      m_pictures.push_back({{name}, drawings.Paint(name, size)});
    }
  }
  for (size_t i = 0; i < used.size(); i++)
    if (!used[i]) throw SourceError(m_recipe.line, "no drawing is called \"" + m_recipe.sizes[i].first + "\"");
  if (!m_recipe.whites.empty()) m_pictures.push_back({m_recipe.whites, paintWhite()});
}

void TexturePage::AddAliases() {
  for (auto& [alias, drawing] : m_recipe.aliases) {
    bool found = false;
    for (auto& picture : m_pictures) {
      std::string letters;
      if (!fitsPattern(picture.names[0], drawing, &letters)) continue;
      std::string name = alias;
      if (auto star = name.find('*'); star != name.npos) name.replace(star, 1, letters);
      picture.names.push_back(name);
      found = true;
    }
    if (!found) throw SourceError(m_recipe.line, "no drawing is called \"" + drawing + "\"");
  }
}

// Every corner lies on a whole pixel of the smallest level.
void TexturePage::Arrange() {
  std::vector<stbrp_rect> waiting;
  for (size_t i = 0; i < m_pictures.size(); i++) {
    auto cells = [&](int pixels) { return (pixels + 3 * m_gap - 1) / m_gap; };
    const Surface& surface = m_pictures[i].surface;
    waiting.push_back({int(i), cells(widthOf(surface)), cells(heightOf(surface)), 0, 0, 0});
  }
  for (; !waiting.empty(); m_textures++) {
    stbrp_context context;
    std::vector<stbrp_node> nodes(size_t(kWidth / m_gap));
    stbrp_init_target(&context, kWidth / m_gap, kTallest / m_gap, nodes.data(), int(nodes.size()));
    stbrp_pack_rects(&context, waiting.data(), int(waiting.size()));
    const size_t before = waiting.size();
    std::erase_if(waiting, [&](const stbrp_rect& rect) {
      if (!rect.was_packed) return false;
      auto& picture = m_pictures[size_t(rect.id)];
      picture.texture = m_textures, picture.x = (rect.x + 1) * m_gap, picture.y = (rect.y + 1) * m_gap;
      return true;
    });
    if (waiting.size() == before)
      throw SourceError(m_recipe.line,
                        "\"" + m_pictures[size_t(waiting[0].id)].names[0] + "\" is too large for a page");
  }
}

int TexturePage::HeightOf(int texture) const {
  int height = 0;
  for (auto& picture : m_pictures)
    if (picture.texture == texture) height = std::max(height, picture.y + heightOf(picture.surface) + m_gap);
  return (height + m_gap - 1) / m_gap * m_gap;
}

void TexturePage::Write(const std::string& path) const {
  std::ofstream out(path + ".xml", std::ios::binary);
  out << "<texturepages>\n";
  for (int texture = 0; texture < m_textures; texture++) {
    const std::string file = path + (texture ? std::to_string(texture + 1) : "");
    const Surface surface = makeSurface(kWidth, HeightOf(texture));
    out << "<texturepage source=\"" << std::filesystem::path(file).filename().string() << ".png\" width=\"" << kWidth
        << "\" height=\"" << heightOf(surface) << "\">\n";
    for (auto& picture : m_pictures) {
      if (picture.texture != texture) continue;
      place(picture.surface, surface, picture.x, picture.y, m_gap);
      for (auto& name : picture.names)
        out << "<image name=\"" << name << ".png\" x=\"" << picture.x << "\" y=\"" << picture.y << "\" w=\""
            << widthOf(picture.surface) << "\" h=\"" << heightOf(picture.surface) << "\"/>\n";
    }
    out << "</texturepage>\n";
    cairo_surface_mark_dirty(surface.get());
    PixelFile pixels = toPixels(surface);
    addLevels(pixels, m_recipe.levels);
    writePixels(pixels, file + ".pixels");
  }
  out << "</texturepages>\n";
  if (!out.flush()) throw SourceError(path + ".xml", 0, "cannot be written");
}
