#include "ParticleAtlas.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <librsvg/rsvg.h>
#include <vector>

#include "engine/base/SourceLines.h"

constexpr int kWidth = 2048;
constexpr int kLevels = 4;
constexpr int kGap = 1 << (kLevels - 1);  // keeps neighbours apart on the smallest mip level

void ParticleAtlas::Add(const std::string& name, const std::string& file) {
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(rsvg_handle_new_from_file(file.c_str(), &error),
                                                                       g_object_unref);
  double width = 0, height = 0;
  if (!drawing || !rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height)) {
    const std::string reason = error ? error->message : "has no size";
    g_clear_error(&error);
    throw SourceError(file, 0, reason);
  }
  Image image{nullptr, int(std::ceil(width)), int(std::ceil(height))};
  image.surface = makeSurface(image.width, image.height);
  const RsvgRectangle whole{0, 0, width, height};
  rsvg_handle_render_document(drawing.get(), paintOn(image.surface).get(), &whole, nullptr);
  m_images[name] = std::move(image);
}

void ParticleAtlas::Write(const std::string& file) const {
  std::vector<std::pair<std::string, Image>> images(m_images.begin(), m_images.end());
  std::stable_sort(images.begin(), images.end(),
                   [](const auto& a, const auto& b) { return a.second.height > b.second.height; });
  struct Position {
    int x, top;
  };
  std::vector<Position> positions;
  int x = kGap, top = kGap, rowHeight = 0;
  for (const auto& [name, image] : images) {
    if (image.width + 2 * kGap > kWidth) throw SourceError(name, 0, "is too wide for the page");
    if (x + image.width + kGap > kWidth) x = kGap, top += rowHeight + kGap, rowHeight = 0;
    positions.push_back({x, top});
    x += image.width + kGap;
    rowHeight = std::max(rowHeight, image.height);
  }
  int height = 64;
  while (height < top + rowHeight + kGap) height *= 2;

  const Surface page = makeSurface(kWidth, height);
  const Painter painter = paintOn(page);
  std::ofstream list(file + ".images");
  list << "page " << kWidth << ' ' << height << '\n';
  for (size_t i = 0; i < images.size(); i++) {
    const auto& [name, image] = images[i];
    cairo_set_source_surface(painter.get(), image.surface.get(), positions[i].x, positions[i].top);
    cairo_paint(painter.get());
    list << "image " << name << ' ' << positions[i].x << ' ' << height - positions[i].top - image.height << ' '
         << image.width << ' ' << image.height << '\n';
  }
  if (!list.flush()) throw SourceError(file + ".images", 0, "cannot be written");

  PixelFile pixels = toPixels(page);
  addLevels(pixels, kLevels);
  writePixels(pixels, file + ".pixels");
}
