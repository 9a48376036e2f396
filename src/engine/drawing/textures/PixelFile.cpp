/*
 * Converts between a decoded PNG, a flat buffer of mipmap levels and the packed form of
 * CompressedImage.
 */
#include "engine/drawing/textures/PixelFile.h"

#include "engine/drawing/textures/CompressedImage.h"
#include "engine/drawing/textures/Png.h"

// Levels lie back to back, largest first. For 4x4 RGBA, level 1 starts at byte 64 and level 2 at
// 80.
size_t PixelLayout::LevelOffset(int level) const {
  size_t offset = 0;
  for (int i = 0; i < level; i++) offset += RowSize(i) * size_t(LevelHeight(i));
  return offset;
}

PixelFile PixelFile::From(const PngImage& png) {
  const auto* first = reinterpret_cast<const uint8_t*>(png.pixels.data());
  // The layout keeps its defaults of four channels and one level, which match PngImage.
  return {{png.width, png.height}, {first, first + png.pixels.size() * sizeof png.pixels[0]}};
}

std::string PixelFile::Write() const { return CompressedImage::Pack(*this, CompressedImage::eTight); }

bool PixelFile::Read(std::string_view bytes) {
  *this = {};
  const auto packed = CompressedImage::Open(std::string(bytes));
  if (!packed) return false;
  *this = {packed->GetLayout(), {}};
  // Bands are appended in the order GetBands lists them, so that order determines the layout of
  // pixels.
  for (const CompressedImage::Band& band : packed->GetBands()) {
    const std::vector<uint8_t> rows = packed->Unpack(band);
    pixels.insert(pixels.end(), rows.begin(), rows.end());
  }
  return true;
}
