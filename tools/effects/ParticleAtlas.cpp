#include "ParticleAtlas.h"

#include <algorithm>
#include <sstream>
#include <vector>

#include "ToolFiles.h"
#include "engine/base/SourceLines.h"

constexpr int kWidth = 2048;
constexpr int kLevels = 4;
constexpr int kGap = 1 << (kLevels - 1);  // keeps neighbours apart on the smallest mip level

void ParticleAtlas::Write(const std::string& file) const {
  struct Image {
    std::string name;
    Surface surface;
    int width, height;
    int x = 0, top = 0;
  };
  std::vector<Image> images;
  for (const auto& [name, surface] : m_images)
    images.push_back(
        {name, surface, cairo_image_surface_get_width(surface.get()), cairo_image_surface_get_height(surface.get())});
  std::stable_sort(images.begin(), images.end(), [](const Image& a, const Image& b) { return a.height > b.height; });
  int x = kGap, top = kGap, rowHeight = 0;
  for (Image& image : images) {
    if (image.width + 2 * kGap > kWidth) throw SourceError(image.name, 0, "is too wide for the page");
    if (x + image.width + kGap > kWidth) {  // starts a new row
      x = kGap;
      top += rowHeight + kGap;
      rowHeight = 0;
    }
    image.x = x;
    image.top = top;
    x += image.width + kGap;
    rowHeight = std::max(rowHeight, image.height);
  }
  int height = 64;
  while (height < top + rowHeight + kGap) height *= 2;

  const Surface page = makeSurface(kWidth, height);
  const Painter painter = paintOn(page);
  std::ostringstream list;
  list << "page " << kWidth << ' ' << height << '\n';
  for (const Image& image : images) {
    cairo_set_source_surface(painter.get(), image.surface.get(), image.x, image.top);
    cairo_paint(painter.get());
    list << "image " << image.name << ' ' << image.x << ' ' << height - image.top - image.height << ' ' << image.width
         << ' ' << image.height << '\n';
  }
  writeCompiled(file + ".images", list.str());

  PixelFile pixels = toPixels(page);
  addLevels(pixels, kLevels);
  writePixels(pixels, file + ".pixels");
}
