#pragma once
#include <cairo.h>
#include <memory>
#include <string>

#include "engine/drawing/textures/PixelFile.h"

// From painted surfaces to pictures that the game can load.

using Surface = std::shared_ptr<cairo_surface_t>;
using Painter = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

Surface makeSurface(int width, int height, cairo_format_t format = CAIRO_FORMAT_ARGB32);
Painter paintOn(const Surface& surface);

// The pixels of a surface: four channels, or one for a surface that holds opacity alone. Colours go on a little beyond
// the edges of what is painted, so that a card which mixes neighbours finds no dark rim.
PixelFile toPixels(const Surface& surface);

// Adds smaller levels until there are `levels`. Neighbours on a page mix unless they lie 1 << (levels - 1) pixels
// apart.
void addLevels(PixelFile& picture, int levels);

// Throws SourceError when the file cannot be written. A PNG holds the first level only.
void writePixels(const PixelFile& picture, const std::string& path);
void writePng(const PixelFile& picture, const std::string& path);
