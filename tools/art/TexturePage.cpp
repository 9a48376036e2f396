#include "TexturePage.h"

#define STB_RECT_PACK_IMPLEMENTATION
#include <algorithm>
#include <filesystem>
#include <sstream>
#include <stb/stb_rect_pack.h>

#include "ToolFiles.h"
#include "engine/base/Wildcard.h"

namespace {

constexpr int kWidth = 2048, kTallest = 4096;  // supported by every GPU
constexpr int kWhiteSize = 32;

int widthOf(const Surface& surface) { return cairo_image_surface_get_width(surface.get()); }
int heightOf(const Surface& surface) { return cairo_image_surface_get_height(surface.get()); }

Surface paintWhite() {
  const Surface surface = makeSurface(kWhiteSize, kWhiteSize);
  const Painter painter = paintOn(surface);
  cairo_set_source_rgb(painter.get(), 1, 1, 1);
  cairo_paint(painter.get());
  return surface;
}

uint32_t* rowOf(const Surface& surface, int y) {
  return reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface.get()) +
                                     size_t(y) * size_t(cairo_image_surface_get_stride(surface.get())));
}

// Copies an image to a texture and fills the gap around it with its edge pixels.
void copyWithBorder(const Surface& image, const Surface& texture, int left, int top, int gap) {
  cairo_surface_flush(image.get());
  const int width = widthOf(image), height = heightOf(image);
  for (int y = -gap; y < height + gap; y++) {
    const uint32_t* from = rowOf(image, std::clamp(y, 0, height - 1));
    uint32_t* to = rowOf(texture, top + y) + left;
    std::fill(to - gap, to, from[0]);
    std::copy(from, from + width, to);
    std::fill(to + width, to + width + gap, from[width - 1]);
  }
}

}  // namespace

TexturePage::TexturePage(const ArtDefinitions::Page& definition, const Drawings& drawings)
    : m_definition(definition), m_gap(1 << (definition.levels - 1)) {
  AddImages(drawings);
  AddAliases();
  Pack();
}

void TexturePage::AddImages(const Drawings& drawings) {
  std::vector<bool> used(m_definition.sizes.size());
  for (auto& source : m_definition.sources) {
    const auto names = drawings.Below(source);
    if (names.empty()) throw SourceError(m_definition.line, "there is no drawing in \"" + source + "\"");
    for (auto& name : names) {
      int size = 0;
      for (size_t i = 0; i < used.size(); i++)
        if (matchesWildcard(name, m_definition.sizes[i].first)) size = m_definition.sizes[i].second, used[i] = true;
      m_images.push_back({{name}, drawings.Paint(name, size)});
    }
  }
  for (size_t i = 0; i < used.size(); i++)
    if (!used[i]) throw SourceError(m_definition.line, "no drawing is called \"" + m_definition.sizes[i].first + "\"");
  if (!m_definition.whites.empty()) m_images.push_back({m_definition.whites, paintWhite()});
}

void TexturePage::AddAliases() {
  for (auto& [alias, drawing] : m_definition.aliases) {
    bool found = false;
    for (auto& image : m_images) {
      std::string wildcardText;
      if (!matchesWildcard(image.names[0], drawing, &wildcardText)) continue;
      std::string name = alias;
      if (auto star = name.find('*'); star != name.npos) name.replace(star, 1, wildcardText);
      image.names.push_back(name);
      found = true;
    }
    if (!found) throw SourceError(m_definition.line, "no drawing is called \"" + drawing + "\"");
  }
}

// All corners are at whole pixels of the smallest mip level.
void TexturePage::Pack() {
  std::vector<stbrp_rect> unpacked;
  for (size_t i = 0; i < m_images.size(); i++) {
    auto cells = [&](int pixels) { return (pixels + 3 * m_gap - 1) / m_gap; };
    const Surface& surface = m_images[i].surface;
    unpacked.push_back({int(i), cells(widthOf(surface)), cells(heightOf(surface)), 0, 0, 0});
  }
  for (; !unpacked.empty(); m_textures++) {
    stbrp_context context;
    std::vector<stbrp_node> nodes(size_t(kWidth / m_gap));
    stbrp_init_target(&context, kWidth / m_gap, kTallest / m_gap, nodes.data(), int(nodes.size()));
    stbrp_pack_rects(&context, unpacked.data(), int(unpacked.size()));
    const size_t before = unpacked.size();
    std::erase_if(unpacked, [&](const stbrp_rect& rect) {
      if (!rect.was_packed) return false;
      auto& image = m_images[size_t(rect.id)];
      image.texture = m_textures, image.x = (rect.x + 1) * m_gap, image.y = (rect.y + 1) * m_gap;
      return true;
    });
    if (unpacked.size() == before)
      throw SourceError(m_definition.line,
                        "\"" + m_images[size_t(unpacked[0].id)].names[0] + "\" is too large for a page");
  }
}

int TexturePage::HeightOf(int texture) const {
  int height = 0;
  for (auto& image : m_images)
    if (image.texture == texture) height = std::max(height, image.y + heightOf(image.surface) + m_gap);
  return (height + m_gap - 1) / m_gap * m_gap;
}

void TexturePage::Write(const std::string& path) const {
  std::ostringstream out;
  out << "<texturepages>\n";
  for (int texture = 0; texture < m_textures; texture++) {
    const std::string file = path + (texture ? std::to_string(texture + 1) : "");
    const Surface surface = makeSurface(kWidth, HeightOf(texture));
    out << "<texturepage source=\"" << std::filesystem::path(file).filename().string() << ".png\" width=\"" << kWidth
        << "\" height=\"" << heightOf(surface) << "\">\n";
    for (auto& image : m_images) {
      if (image.texture != texture) continue;
      copyWithBorder(image.surface, surface, image.x, image.y, m_gap);
      for (auto& name : image.names)
        out << "<image name=\"" << name << ".png\" x=\"" << image.x << "\" y=\"" << image.y << "\" w=\""
            << widthOf(image.surface) << "\" h=\"" << heightOf(image.surface) << "\"/>\n";
    }
    out << "</texturepage>\n";
    cairo_surface_mark_dirty(surface.get());
    PixelFile pixels = toPixels(surface);
    addLevels(pixels, m_definition.levels);
    writePixels(pixels, file + ".pixels");
  }
  out << "</texturepages>\n";
  writeCompiled(path + ".xml", out.str());
}
