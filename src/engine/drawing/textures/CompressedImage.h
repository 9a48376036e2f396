#pragma once
#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "engine/drawing/textures/PixelFile.h"

// A PixelFile in its on-disk layout. It is compressed in independent bands of rows, so an image of any size opens at
// once and can be uploaded to the GPU without ever being decompressed as a whole.
class CompressedImage {
 public:
  struct Band {
    int level, firstRow, rows;
    size_t at, size;  // in the file, bytes
  };

  enum Effort { eQuick, eTight };
  static std::string Pack(const PixelFile& image, Effort effort);  // the bytes of its file
  // Returns nothing for a truncated or foreign file. `path` is where the bytes came from, if they came from a file.
  static std::optional<CompressedImage> Open(std::string bytes, std::string path = {});

  const PixelLayout& GetLayout() const { return m_layout; }

  // Ordered by mipmap level, then from the bottom row up.
  const std::vector<Band>& GetBands() const { return m_bands; }
  // Returns tightly packed rows. A corrupt band gives transparent pixels.
  std::vector<uint8_t> Unpack(const Band& band) const;

  // Points to a pixel of the base level. Its band is cached for later reads.
  const uint8_t* PixelAt(int x, int y) const;

  // Frees the bytes if they came from a file. They are read again when they are next needed.
  void Unload() const;

 private:
  explicit CompressedImage(const PixelLayout& layout);  // lays out the bands, without their file offsets
  size_t UnpackedSize(const Band& band) const { return size_t(band.rows) * m_layout.RowSize(band.level); }
  std::string_view GetBytes(const Band& band) const;

  PixelLayout m_layout;
  std::vector<Band> m_bands;
  std::string m_path;
  mutable std::string m_bytes;                       // of the whole file
  mutable std::vector<std::vector<uint8_t>> m_read;  // by band
};
