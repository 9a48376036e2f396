/*
 * Stores pixels, with their smaller levels, through PackedPicture.
 */
#include "engine/drawing/PixelFile.h"

#include "engine/drawing/PackedPicture.h"

// Levels lie one after another, largest first, so level 0 starts at 0.
size_t PixelForm::LevelOffset(int level) const {
  size_t offset = 0;
  for (int i = 0; i < level; i++) offset += RowSize(i) * size_t(LevelHeight(i));
  return offset;
}

std::string PixelFile::Write() const { return PackedPicture::Pack(*this, PackedPicture::eTight); }

// Clears the old picture first, so a failed read leaves it empty; bands are joined in order.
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
