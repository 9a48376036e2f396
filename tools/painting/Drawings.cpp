#include "Drawings.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <librsvg/rsvg.h>

#include "engine/base/SourceLines.h"

namespace fs = std::filesystem;

namespace {

double scaleFor(double width, double height, int longerSide) {
  return longerSide ? longerSide / std::max(width, height) : 1;
}

Surface paintSvg(const std::string& file, int longerSide) {
  GError* error = nullptr;
  std::unique_ptr<RsvgHandle, void (*)(void*)> svg(rsvg_handle_new_from_file(file.c_str(), &error), g_object_unref);
  double width = 0, height = 0;
  if (!svg || !rsvg_handle_get_intrinsic_size_in_pixels(svg.get(), &width, &height) || width < 1 || height < 1)
    throw Mistake(file, 0, error ? error->message : "has no width and height");
  const double scale = scaleFor(width, height, longerSide);
  const int w = int(std::lround(width * scale)), h = int(std::lround(height * scale));
  const Surface surface = makeSurface(w, h);
  const RsvgRectangle area{0, 0, double(w), double(h)};
  if (!rsvg_handle_render_document(svg.get(), paintOn(surface).get(), &area, &error))
    throw Mistake(file, 0, error->message);
  return surface;
}

Surface paintPng(const std::string& file, int longerSide) {
  const Surface png(cairo_image_surface_create_from_png(file.c_str()), cairo_surface_destroy);
  if (cairo_surface_status(png.get()) != CAIRO_STATUS_SUCCESS) throw Mistake(file, 0, "is no picture");
  const int width = cairo_image_surface_get_width(png.get()), height = cairo_image_surface_get_height(png.get());
  const double scale = scaleFor(width, height, longerSide);
  const Surface surface = makeSurface(int(std::lround(width * scale)), int(std::lround(height * scale)));
  const Painter painter = paintOn(surface);
  cairo_scale(painter.get(), scale, scale);
  cairo_set_source_surface(painter.get(), png.get(), 0, 0);
  cairo_pattern_set_filter(cairo_get_source(painter.get()), CAIRO_FILTER_BEST);
  cairo_paint(painter.get());
  return surface;
}

}  // namespace

void Drawings::AddTree(const std::string& root) {
  for (auto& file : fs::recursive_directory_iterator(root)) {
    const std::string ending = file.path().extension();
    if (ending != ".svg" && ending != ".png") continue;
    const std::string name = file.path().stem(), below = fs::relative(file.path().parent_path(), root);
    auto [known, fresh] = m_drawings.try_emplace(name, Drawing{below, file.path()});
    if (!fresh) throw Mistake(file.path(), 0, "has the name of " + known->second.file);
  }
}

std::vector<std::string> Drawings::Below(const std::string& source) const {
  std::vector<std::string> names;
  for (auto& [name, drawing] : m_drawings)
    if (drawing.folder == source || drawing.folder + "/" + name == source) names.push_back(name);
  return names;
}

std::vector<std::string> Drawings::All() const {
  std::vector<std::string> names;
  for (auto& [name, drawing] : m_drawings) names.push_back(name);
  return names;
}

Surface Drawings::Paint(const std::string& name, int longerSide) const {
  auto& file = m_drawings.at(name).file;
  return file.ends_with(".svg") ? paintSvg(file, longerSide) : paintPng(file, longerSide);
}
