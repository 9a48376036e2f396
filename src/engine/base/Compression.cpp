/*
 * Wraps LZ4's raw block calls, whose output has no header, so a caller that needs the original
 * size must keep it elsewhere.
 */
#include "engine/base/Compression.h"

#include <lz4.h>
#include <lz4hc.h>

static_assert(kMaxCompressionSize == LZ4_MAX_INPUT_SIZE);

std::string compressBest(std::string_view bytes) {
  // The buffer starts at LZ4's worst case, so that incompressible input fits too, and is then cut
  // to the bytes written.
  std::string packed(size_t(LZ4_compressBound(int(bytes.size()))), '\0');
  packed.resize(size_t(
      LZ4_compress_HC(bytes.data(), packed.data(), int(bytes.size()), int(packed.size()), LZ4HC_CLEVEL_DEFAULT)));
  return packed;
}

std::string compressFast(std::string_view bytes) {
  std::string packed(size_t(LZ4_compressBound(int(bytes.size()))), '\0');
  packed.resize(size_t(LZ4_compress_default(bytes.data(), packed.data(), int(bytes.size()), int(packed.size()))));
  return packed;
}

size_t decompress(std::string_view packed, void* to, size_t maxSize) {
  constexpr size_t kDamaged = ~size_t(0);
  // Both sizes are narrowed to int below, so larger ones must be refused first.
  if (packed.size() > kMaxCompressionSize || maxSize > kMaxCompressionSize) return kDamaged;
  const int size = LZ4_decompress_safe(packed.data(), static_cast<char*>(to), int(packed.size()), int(maxSize));
  return size < 0 ? kDamaged : size_t(size);
}
