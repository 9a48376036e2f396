#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/textures/PixelFile.h"

// A pixel file as it lies on the disk. It is packed in bands of rows that unpack each by itself, so a picture of any
// size opens at once, and reaches the card without ever lying in memory as a whole.
class CompressedImage {
 public:
  struct Band {
    int level, firstRow, rows;
    size_t at, size;  // in the file, bytes
  };

  enum Effort { eQuick, eTight };
  static std::string Pack(const PixelFile& image, Effort effort);  // the bytes of its file
  // Nothing for anything that is not a whole file of this kind.
  static std::optional<CompressedImage> Open(std::string bytes);

  const PixelLayout& GetForm() const { return m_form; }

  // Level after level, each from its lowest row up.
  const std::vector<Band>& GetBands() const { return m_bands; }
  // Rows without gaps. Those of a band that does not unpack are clear.
  std::vector<uint8_t> Unpack(const Band& band) const;

  // The bytes of one pixel inside the largest level. Its band stays unpacked for the neighbours.
  const uint8_t* PixelAt(int x, int y) const;

 private:
  explicit CompressedImage(const PixelLayout& form);  // knows its bands, but not yet where they lie
  size_t UnpackedSize(const Band& band) const { return size_t(band.rows) * m_form.RowSize(band.level); }

  PixelLayout m_form;
  std::vector<Band> m_bands;
  std::string m_bytes;
  mutable std::vector<std::vector<uint8_t>> m_read;  // by band
};
