#include "engine/drawing/textures/PixelFile.h"

#include "engine/drawing/textures/PackedPicture.h"
#include "engine/drawing/textures/Png.h"

size_t PixelForm::LevelOffset(int level) const {
  size_t offset = 0;
  for (int i = 0; i < level; i++) offset += RowSize(i) * size_t(LevelHeight(i));
  return offset;
}

PixelFile PixelFile::From(const PngPicture& png) {
  const auto* first = reinterpret_cast<const uint8_t*>(png.pixels.data());
  return {{png.width, png.height}, {first, first + png.pixels.size() * sizeof png.pixels[0]}};
}

std::string PixelFile::Write() const { return PackedPicture::Pack(*this, PackedPicture::eTight); }

bool PixelFile::Read(std::string_view bytes) {
  *this = {};
  const auto packed = PackedPicture::Open(std::string(bytes));
  if (!packed) return false;
  *this = {packed->GetForm(), {}};
  for (const PackedPicture::Band& band : packed->GetBands()) {
    const std::vector<uint8_t> rows = packed->Unpack(band);
    pixels.insert(pixels.end(), rows.begin(), rows.end());
  }
  return true;
}
