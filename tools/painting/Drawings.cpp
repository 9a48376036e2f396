/*
 * Indexes drawings by file name and paints them with librsvg or cairo. Adding a tree only records
 * paths; a file is read when it is first painted or measured, and then stays in memory. Both ways
 * of painting go through the same lookup, which reports unknown names and unreadable files as
 * SourceError.
 */
#include "Drawings.h"

#include <algorithm>
#include <cmath>
#include <filesystem>
#include <librsvg/rsvg.h>

#include "engine/base/SourceLines.h"

namespace fs = std::filesystem;

// The content of a file: vector graphics or pixels.
struct Drawings::Art {
  // Stays null for PNG files, which is how PaintOn tells the two kinds apart.
  std::unique_ptr<RsvgHandle, void (*)(void*)> curves{nullptr, g_object_unref};
  Surface pixels;
  double width = 0, height = 0;

  explicit Art(const std::string& file) {
    GError* error = nullptr;
    if (file.ends_with(".svg")) {
      curves.reset(rsvg_handle_new_from_file(file.c_str(), &error));
      if (curves) rsvg_handle_get_intrinsic_size_in_pixels(curves.get(), &width, &height);
    } else {
      pixels = Surface(cairo_image_surface_create_from_png(file.c_str()), cairo_surface_destroy);
      width = cairo_image_surface_get_width(pixels.get());
      height = cairo_image_surface_get_height(pixels.get());
    }
    // This also catches files that failed to load: without a handle the size stays 0, and cairo
    // returns an error surface whose size is 0. Only librsvg supplies a message of its own.
    if (width < 1 || height < 1) throw SourceError(file, 0, error ? error->message : "has no width and height");
  }
};

void Drawings::AddTree(const std::string& root) {
  for (auto& file : fs::recursive_directory_iterator(root)) {
    const std::string ending = file.path().extension();
    if (ending != ".svg" && ending != ".png") continue;
    // For ROOT/plants/rose.svg the name is "rose" and the folder "plants". Files directly in the
    // root have the folder ".".
    const std::string name = file.path().stem(), below = fs::relative(file.path().parent_path(), root);
    auto [known, fresh] = m_drawings.try_emplace(name, Drawing{below, file.path(), nullptr});
    if (!fresh) throw SourceError(file.path(), 0, "has the name of " + known->second.file);
  }
}

std::vector<std::string> Drawings::Below(const std::string& source) const {
  std::vector<std::string> names;
  // Folders must match exactly, so drawings in subfolders are not included. The map's order makes
  // the names sorted.
  for (auto& [name, drawing] : m_drawings)
    if (drawing.folder == source || drawing.folder + "/" + name == source) names.push_back(name);
  return names;
}

std::vector<std::string> Drawings::All() const {
  std::vector<std::string> names;
  for (auto& [name, drawing] : m_drawings) names.push_back(name);
  return names;
}

const Drawings::Art& Drawings::Find(const std::string& name) const {
  auto drawing = m_drawings.find(name);
  if (drawing == m_drawings.end()) throw SourceError(name, 0, "there is no drawing of this name");
  auto& art = drawing->second.art;
  // Fills the mutable cache from a const method without a lock, so two threads must not paint from
  // the same collection at once.
  if (!art) art = std::make_shared<Art>(drawing->second.file);
  return *art;
}

Surface Drawings::Paint(const std::string& name, int longerSide) const {
  const Art& art = Find(name);
  // Keeps the proportions: a drawing of 400 by 200 with a longer side of 100 is scaled by .25 to
  // 100 by 50.
  const double scale = longerSide ? longerSide / std::max(art.width, art.height) : 1;
  const int width = int(std::lround(art.width * scale)), height = int(std::lround(art.height * scale));
  const Surface surface = makeSurface(width, height);
  PaintOn(paintOn(surface).get(), name, width, height);
  return surface;
}

void Drawings::PaintOn(cairo_t* painter, const std::string& name, double width, double height) const {
  const Art& art = Find(name);
  if (art.curves) {
    GError* error = nullptr;
    const RsvgRectangle area{0, 0, width, height};
    if (!rsvg_handle_render_document(art.curves.get(), painter, &area, &error))
      throw SourceError(name, 0, error->message);
    return;
  }
  cairo_save(painter);
  // Must come before the source is set, because cairo fixes the source to the coordinates in force
  // at that moment. The filter belongs to that source and so has to follow it.
  cairo_scale(painter, width / art.width, height / art.height);
  cairo_set_source_surface(painter, art.pixels.get(), 0, 0);
  cairo_pattern_set_filter(cairo_get_source(painter), CAIRO_FILTER_BEST);
  cairo_paint(painter);
  // Undoes the scale and the source, so that the caller can go on painting with its own state.
  cairo_restore(painter);
}
