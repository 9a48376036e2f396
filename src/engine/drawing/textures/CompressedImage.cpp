/*
 * Splits an image and its mipmaps into bands of rows that are compressed one by one, so each can
 * be unpacked alone. The constructor derives the bands from the layout, and both Pack and Open go
 * through it, so the file needs no table of their rows. The reading functions are const but fill
 * m_bytes and m_read without a lock, so calls on one image must not overlap.
 */
#include "engine/drawing/textures/CompressedImage.h"

#include <algorithm>

#include "engine/base/Bytes.h"
#include "engine/base/Compression.h"
#include "engine/base/Log.h"
#include "engine/files/Files.h"

// File layout: a header, then each band's compressed size and data.
namespace {

constexpr uint32_t kImageMagic = 0x32584950;  // "PIX2"
constexpr int kMaxSide = 16384;               // along one side
constexpr int kMaxLevels = 15;
constexpr size_t kBandSize = 256 << 10;  // bytes; fits the CPU cache between decompression and upload

struct Header {
  uint32_t magic;
  uint16_t width, height;
  uint8_t channels, levels;
  uint16_t unused;
};
static_assert(sizeof(Header) == 12);

bool isSensible(const Header& header) {
  return header.magic == kImageMagic && header.width >= 1 && header.width <= kMaxSide && header.height >= 1 &&
         header.height <= kMaxSide && (header.channels == 1 || header.channels == 4) && header.levels >= 1 &&
         header.levels <= kMaxLevels;
}

}  // namespace

CompressedImage::CompressedImage(const PixelLayout& layout) : m_layout(layout) {
  for (int level = 0; level < layout.levels; level++) {
    // Rows of 4096 bytes go 64 to a band, so a height of 1000 makes 15 full bands and one of 40.
    // No row may exceed kBandSize: `rows` would be 0 and the loop would not advance.
    const int height = layout.LevelHeight(level), rows = int(kBandSize / layout.RowSize(level));
    for (int row = 0; row < height; row += rows) m_bands.push_back({level, row, std::min(rows, height - row), 0, 0});
  }
  m_read.resize(m_bands.size());
}

std::string CompressedImage::Pack(const PixelFile& image, Effort effort) {
  const CompressedImage layout(image);
  ByteWriter out;
  out.Add(Header{kImageMagic, uint16_t(image.width), uint16_t(image.height), uint8_t(image.channels),
                 uint8_t(image.levels), 0});
  const char* pixels = reinterpret_cast<const char*>(image.pixels.data());
  for (const Band& band : layout.m_bands) {
    const std::string_view rows(pixels, layout.UnpackedSize(band));
    out.AddText(effort == eTight ? compressBest(rows) : compressFast(rows));
    pixels += rows.size();
  }
  return out.Take();
}

std::optional<CompressedImage> CompressedImage::Open(std::string bytes, std::string path) {
  ByteReader in(bytes);
  const auto header = in.Read<Header>();
  if (!isSensible(header) || bytes.size() > kMaxCompressionSize) return {};

  CompressedImage file({header.width, header.height, header.channels, header.levels});
  for (Band& band : file.m_bands) {
    const std::string_view rows = in.ViewText();
    // Refuses a band that its compressed bytes could never fill, before Unpack allocates memory
    // for it.
    if (file.UnpackedSize(band) > maxDecompressedSize(rows.size())) return {};
    // An offset outlasts the move of the bytes below and a later Unload; a view might not.
    band.at = size_t(rows.data() - bytes.data());
    band.size = rows.size();
  }
  if (!in.IsWhole()) return {};
  file.m_bytes = std::move(bytes);
  file.m_path = std::move(path);
  return file;
}

void CompressedImage::Unload() const {
  // Bytes without a path could not be read again, so they stay.
  if (!m_path.empty()) m_bytes = std::string();
}

std::string_view CompressedImage::GetBytes(const Band& band) const {
  if (m_bytes.empty()) m_bytes = files::read(m_path).value_or("");
  // The file may be shorter now than at Open, and substr throws for a start beyond the end.
  return band.at < m_bytes.size() ? std::string_view(m_bytes).substr(band.at, band.size) : std::string_view();
}

std::vector<uint8_t> CompressedImage::Unpack(const Band& band) const {
  std::vector<uint8_t> pixels(UnpackedSize(band));
  if (decompress(GetBytes(band), pixels.data(), pixels.size()) != pixels.size()) {
    logError("A band of a compressed image is corrupt");
    std::ranges::fill(pixels, 0);
  }
  return pixels;
}

const uint8_t* CompressedImage::PixelAt(int x, int y) const {
  // The base level's bands come first and all but its last have equal rows. With 64 to a band, y =
  // 130 falls in band 2, which starts at row 128.
  const auto number = size_t(y / m_bands.front().rows);
  const Band& band = m_bands[number];
  if (m_read[number].empty()) m_read[number] = Unpack(band);
  return &m_read[number][size_t(y - band.firstRow) * m_layout.RowSize(0) + size_t(x * m_layout.channels)];
}
