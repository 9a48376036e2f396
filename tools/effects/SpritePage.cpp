#include "SpritePage.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <librsvg/rsvg.h>
#include <vector>

#include "engine/base/SourceLines.h"

constexpr int kWidth = 2048;
constexpr int kLevels = 4;
constexpr int kGap = 1 << (kLevels - 1);  // keeps neighbours from mixing on the smallest level

void SpritePage::Add(const std::string& name, const std::string& file) {
  GError* error = nullptr;
  const std::unique_ptr<RsvgHandle, decltype(&g_object_unref)> drawing(rsvg_handle_new_from_file(file.c_str(), &error),
                                                                       g_object_unref);
  double width = 0, height = 0;
  if (!drawing || !rsvg_handle_get_intrinsic_size_in_pixels(drawing.get(), &width, &height)) {
    const std::string reason = error ? error->message : "has no size";
    g_clear_error(&error);
    throw SourceError(file, 0, reason);
  }
  Picture picture{nullptr, int(std::ceil(width)), int(std::ceil(height))};
  picture.surface = makeSurface(picture.width, picture.height);
  const RsvgRectangle whole{0, 0, width, height};
  rsvg_handle_render_document(drawing.get(), paintOn(picture.surface).get(), &whole, nullptr);
  m_pictures[name] = std::move(picture);
}

void SpritePage::Write(const std::string& file) const {
  std::vector<std::pair<std::string, Picture>> pictures(m_pictures.begin(), m_pictures.end());
  std::stable_sort(pictures.begin(), pictures.end(),
                   [](const auto& a, const auto& b) { return a.second.height > b.second.height; });
  struct Place {
    int x, top;
  };
  std::vector<Place> places;
  int x = kGap, top = kGap, shelf = 0;
  for (const auto& [name, picture] : pictures) {
    if (picture.width + 2 * kGap > kWidth) throw SourceError(name, 0, "is too wide for the page");
    if (x + picture.width + kGap > kWidth) x = kGap, top += shelf + kGap, shelf = 0;
    places.push_back({x, top});
    x += picture.width + kGap;
    shelf = std::max(shelf, picture.height);
  }
  int height = 64;
  while (height < top + shelf + kGap) height *= 2;

  const Surface page = makeSurface(kWidth, height);
  const Painter painter = paintOn(page);
  std::ofstream list(file + ".images");
  list << "page " << kWidth << ' ' << height << '\n';
  for (size_t i = 0; i < pictures.size(); i++) {
    const auto& [name, picture] = pictures[i];
    cairo_set_source_surface(painter.get(), picture.surface.get(), places[i].x, places[i].top);
    cairo_paint(painter.get());
    list << "image " << name << ' ' << places[i].x << ' ' << height - places[i].top - picture.height << ' '
         << picture.width << ' ' << picture.height << '\n';
  }
  if (!list.flush()) throw SourceError(file + ".images", 0, "cannot be written");

  PixelFile pixels = toPixels(page);
  addLevels(pixels, kLevels);
  writePixels(pixels, file + ".pixels");
}
