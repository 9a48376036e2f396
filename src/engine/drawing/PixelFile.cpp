#include "engine/drawing/PixelFile.h"

#include <cstring>
#include <lz4.h>
#include <lz4hc.h>

namespace {

constexpr char kMagic[4] = {'P', 'I', 'X', '1'};
constexpr int kLargest = 16384;  // along one side
constexpr int kMostLevels = 15;

struct Header {
  char magic[4];
  uint16_t width, height;
  uint8_t channels, levels;
  uint16_t unused;
};
static_assert(sizeof(Header) == 12);

}  // namespace

size_t PixelFile::LevelOffset(int level) const {
  size_t offset = 0;
  for (int i = 0; i < level; i++) offset += size_t(LevelWidth(i)) * size_t(LevelHeight(i)) * size_t(channels);
  return offset;
}

std::string PixelFile::Write() const {
  Header header{};
  std::memcpy(header.magic, kMagic, sizeof kMagic);
  header.width = uint16_t(width), header.height = uint16_t(height);
  header.channels = uint8_t(channels), header.levels = uint8_t(levels);

  std::string file(sizeof header + size_t(LZ4_compressBound(int(pixels.size()))), '\0');
  std::memcpy(file.data(), &header, sizeof header);
  const int packed = LZ4_compress_HC(reinterpret_cast<const char*>(pixels.data()), file.data() + sizeof header,
                                     int(pixels.size()), int(file.size() - sizeof header), LZ4HC_CLEVEL_DEFAULT);
  file.resize(sizeof header + size_t(packed));
  return file;
}

bool PixelFile::Read(std::string_view bytes) {
  *this = {};
  Header header;
  if (bytes.size() < sizeof header || bytes.size() > size_t(LZ4_MAX_INPUT_SIZE)) return false;
  std::memcpy(&header, bytes.data(), sizeof header);
  if (std::memcmp(header.magic, kMagic, sizeof kMagic) != 0) return false;
  if (header.width < 1 || header.width > kLargest || header.height < 1 || header.height > kLargest) return false;
  if ((header.channels != 1 && header.channels != 4) || header.levels < 1 || header.levels > kMostLevels) return false;

  PixelFile read;
  read.width = header.width, read.height = header.height;
  read.channels = header.channels, read.levels = header.levels;
  const size_t size = read.LevelOffset(read.levels);
  const std::string_view packed = bytes.substr(sizeof header);
  if (size > packed.size() * 255 || size > size_t(LZ4_MAX_INPUT_SIZE)) return false;  // LZ4 packs no tighter
  read.pixels.resize(size);
  const int unpacked =
      LZ4_decompress_safe(packed.data(), reinterpret_cast<char*>(read.pixels.data()), int(packed.size()), int(size));
  if (unpacked < 0 || size_t(unpacked) != size) return false;
  *this = std::move(read);
  return true;
}
