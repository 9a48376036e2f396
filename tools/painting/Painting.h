#pragma once
#include <cairo.h>
#include <memory>
#include <string>

#include "engine/drawing/textures/PixelFile.h"

// Converts cairo surfaces into texture files.

using Surface = std::shared_ptr<cairo_surface_t>;
using Painter = std::unique_ptr<cairo_t, decltype(&cairo_destroy)>;

Surface makeSurface(int width, int height, cairo_format_t format = CAIRO_FORMAT_ARGB32);
Painter paintOn(const Surface& surface);

// Returns the pixels of a surface, with four channels, or with one for an alpha-only surface. Colours are extended into
// the transparent pixels around the painted area, so that texture filtering produces no dark edges.
PixelFile toPixels(const Surface& surface);

// Generates mipmaps until there are `levels` levels. To prevent bleeding, images on a page must be 1 << (levels - 1)
// pixels apart.
void addLevels(PixelFile& image, int levels);

// Throws SourceError when the file cannot be written. A PNG contains only the first mipmap level.
void writePixels(const PixelFile& image, const std::string& path);
void writePng(const PixelFile& image, const std::string& path);
