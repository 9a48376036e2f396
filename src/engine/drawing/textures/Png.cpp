/*
 * Decodes and encodes PNG data in memory through stb, which is compiled privately into this
 * source. PNG rows run from the top down and PngImage rows from the bottom up, so both directions
 * pass through flip.
 */
#include "engine/drawing/textures/Png.h"

#include <algorithm>
#include <cstring>
#include <memory>

#define STB_IMAGE_IMPLEMENTATION
#define STB_IMAGE_STATIC
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#define STB_IMAGE_WRITE_STATIC
#define STBI_WRITE_NO_STDIO
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wunused-function"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma GCC diagnostic pop

namespace {

constexpr int kMaxPngSide = 8192;  // along one side

// Swaps rows from the outside inwards; with an odd height the middle row stays put.
void flip(std::vector<uint32_t>& pixels, int width, int height) {
  for (int low = 0, high = height - 1; low < high; low++, high--)
    std::swap_ranges(pixels.begin() + low * width, pixels.begin() + (low + 1) * width, pixels.begin() + high * width);
}

}  // namespace

bool PngImage::Read(std::string_view bytes) {
  *this = {};
  const auto* start = reinterpret_cast<const stbi_uc*>(bytes.data());
  // stb takes the length as an int, so it is capped at 1 GiB before the cast.
  const int size = int(std::min<size_t>(bytes.size(), 1u << 30));
  int w = 0, h = 0, channels = 0;
  // Reads just the header first, so an oversized image is refused before memory for its pixels is
  // allocated.
  if (!stbi_info_from_memory(start, size, &w, &h, &channels) || w < 1 || h < 1 || w > kMaxPngSide || h > kMaxPngSide)
    return false;
  // The 4 makes stb expand any PNG to RGBA, whatever channel count it reports.
  const std::unique_ptr<stbi_uc, decltype(&stbi_image_free)> decoded(
      stbi_load_from_memory(start, size, &w, &h, &channels, 4), &stbi_image_free);
  if (!decoded) return false;
  width = w;
  height = h;
  pixels.resize(size_t(w) * size_t(h));
  std::memcpy(pixels.data(), decoded.get(), pixels.size() * sizeof(uint32_t));
  flip(pixels, w, h);
  return true;
}

std::string PngImage::Write() const {
  // Flips a copy, as the image itself is const here.
  std::vector<uint32_t> fromTop = pixels;
  flip(fromTop, width, height);
  std::string bytes;
  const auto append = [](void* to, void* data, int size) {
    static_cast<std::string*>(to)->append(static_cast<const char*>(data), size_t(size));
  };
  stbi_write_png_to_func(append, &bytes, width, height, 4, fromTop.data(), width * 4);
  return bytes;
}
