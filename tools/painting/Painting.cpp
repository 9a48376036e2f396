/*
 * Converts cairo surfaces to the pixel layout of PixelFile, adds mipmap levels and writes the
 * result. Cairo stores rows from the top with colours premultiplied by opacity; here they become
 * rows from the bottom with plain colours. Each level is computed from the one before it. Colours
 * are spread into transparent pixels after the conversion and again after each level, so that
 * blending at edges does not pick up black.
 */
#include "Painting.h"

#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <algorithm>
#include <array>
#include <stb/stb_image_write.h>

#include "ToolFiles.h"
#include "engine/base/SourceLines.h"

namespace {

using Pixel = std::array<uint8_t, 4>;  // red, green, blue, opacity

// Gives transparent pixels the average colour of their opaque neighbours. They stay transparent.
void extendColours(uint8_t* pixels, int width, int height) {
  // Each round extends the colours by one pixel, so they reach two pixels beyond the opaque area.
  constexpr int kReach = 2;
  auto at = [&](int x, int y) { return reinterpret_cast<Pixel*>(pixels) + size_t(y) * size_t(width) + x; };
  std::vector<uint8_t> coloured(size_t(width) * size_t(height));
  for (size_t i = 0; i < coloured.size(); i++) coloured[i] = pixels[i * 4 + 3] > 0;
  for (int round = 0; round < kReach; round++) {
    // Neighbours are judged by the state before the round. Otherwise pixels filled a moment ago
    // would count as well, and colours would run on to the right and down in the order of the
    // loop.
    const std::vector<uint8_t> before = coloured;
    for (int y = 0; y < height; y++)
      for (int x = 0; x < width; x++) {
        if (before[size_t(y) * size_t(width) + size_t(x)]) continue;
        int sum[3] = {}, count = 0;
        for (int ny = std::max(y - 1, 0); ny <= std::min(y + 1, height - 1); ny++)
          for (int nx = std::max(x - 1, 0); nx <= std::min(x + 1, width - 1); nx++)
            if (before[size_t(ny) * size_t(width) + size_t(nx)]) {
              for (size_t i = 0; i < 3; i++) sum[i] += (*at(nx, ny))[i];
              count++;
            }
        // No coloured neighbour yet; a later round may still reach this pixel.
        if (!count) continue;
        for (size_t i = 0; i < 3; i++) (*at(x, y))[i] = uint8_t(sum[i] / count);
        coloured[size_t(y) * size_t(width) + size_t(x)] = 1;
      }
  }
}

// Computes a pixel of the next mipmap level: the average of four, with colours weighted by opacity.
void mixFour(const uint8_t* const from[4], int channels, uint8_t* to) {
  int opacity = 0;
  for (int k = 0; k < 4; k++) opacity += from[k][channels - 1];
  for (int i = 0; i < channels - 1; i++) {
    int sum = 0;
    for (int k = 0; k < 4; k++) sum += from[k][i] * from[k][channels - 1];
    // One opaque pixel with red 200 and three transparent ones give 200, not 50, at an opacity of
    // 64. If all four are transparent there is nothing to divide by, and the first colour is
    // taken.
    to[i] = uint8_t(opacity ? (sum + opacity / 2) / opacity : from[0][i]);
  }
  // The last channel is a plain rounded average. For images with one channel it is the only one,
  // and the loop above does not run.
  to[channels - 1] = uint8_t((opacity + 2) / 4);
}

}  // namespace

Surface makeSurface(int width, int height, cairo_format_t format) {
  return {cairo_image_surface_create(format, width, height), cairo_surface_destroy};
}

// The context holds its own reference to the surface, so either may be released first.
Painter paintOn(const Surface& surface) { return {cairo_create(surface.get()), cairo_destroy}; }

PixelFile toPixels(const Surface& surface) {
  // Cairo may still have drawing pending, which must be finished before the pixels are read
  // directly.
  cairo_surface_flush(surface.get());
  PixelFile image;
  image.width = cairo_image_surface_get_width(surface.get());
  image.height = cairo_image_surface_get_height(surface.get());
  image.channels = cairo_image_surface_get_format(surface.get()) == CAIRO_FORMAT_A8 ? 1 : 4;
  image.pixels.resize(image.LevelOffset(1));
  // Cairo may pad its rows, so the step from row to row can be larger than the width in bytes.
  const size_t stride = size_t(cairo_image_surface_get_stride(surface.get()));
  const size_t width = size_t(image.width), height = size_t(image.height);
  uint8_t* to = image.pixels.data();
  for (size_t y = 0; y < height; y++) {
    // Reads the last row first, because PixelFile begins at the bottom.
    const uint8_t* from = cairo_image_surface_get_data(surface.get()) + (height - 1 - y) * stride;
    for (size_t x = 0; x < width; x++, to += image.channels) {
      if (image.channels == 1) {
        *to = from[x];
        continue;
      }
      const uint8_t* pixel = from + x * 4;  // blue, green, red, alpha; premultiplied
      // Divides the opacity out again, with rounding: a stored 64 at opacity 128 becomes (64 * 255
      // + 64) / 128 = 128. Fully transparent pixels become black until extendColours fills those
      // near an edge.
      const int opacity = pixel[3];
      for (int i = 0; i < 3; i++)
        to[i] = uint8_t(opacity ? std::min(255, (pixel[2 - i] * 255 + opacity / 2) / opacity) : 0);
      to[3] = uint8_t(opacity);
    }
  }
  if (image.channels == 4) extendColours(image.pixels.data(), image.width, image.height);
  return image;
}

// Needs the first level to be present, and does nothing if there are already enough levels.
void addLevels(PixelFile& image, int levels) {
  for (; image.levels < levels; image.levels++) {
    const int level = image.levels, channels = image.channels;
    image.pixels.resize(image.LevelOffset(level + 1));
    // Both pointers are taken after the resize, which may move the pixels.
    const uint8_t* from = image.Level(level - 1);
    uint8_t* to = image.pixels.data() + image.LevelOffset(level);
    const int fromWidth = image.LevelWidth(level - 1), fromHeight = image.LevelHeight(level - 1);
    // Limits the coordinates to the image. A level that is one pixel wide has no column 1, so
    // column 0 is used twice.
    auto pixel = [&](int x, int y) {
      return from + (size_t(std::min(y, fromHeight - 1)) * size_t(fromWidth) + size_t(std::min(x, fromWidth - 1))) *
                        size_t(channels);
    };
    for (int y = 0; y < image.LevelHeight(level); y++)
      for (int x = 0; x < image.LevelWidth(level); x++, to += channels) {
        const uint8_t* four[] = {pixel(x * 2, y * 2), pixel(x * 2 + 1, y * 2), pixel(x * 2, y * 2 + 1),
                                 pixel(x * 2 + 1, y * 2 + 1)};
        mixFour(four, channels, to);
      }
    if (channels == 4)
      extendColours(image.pixels.data() + image.LevelOffset(level), image.LevelWidth(level), image.LevelHeight(level));
  }
}

void writePixels(const PixelFile& image, const std::string& path) { writeCompiled(path, image.Write()); }

void writePng(const PixelFile& image, const std::string& path) {
  // The rows start at the bottom, whereas PNG starts at the top. This is a global setting of the
  // library and also affects later writes.
  stbi_flip_vertically_on_write(1);
  if (!stbi_write_png(path.c_str(), image.width, image.height, image.channels, image.pixels.data(),
                      image.width * image.channels))
    throw SourceError(path, 0, "cannot be written");
}
