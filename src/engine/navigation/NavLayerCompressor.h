/*
 * Adapts the engine's compression functions to the interface through which Detour packs and
 * unpacks tile layers.
 */
#pragma once
#include <cstring>
#include <recastnavigation/DetourTileCacheBuilder.h>

#include "engine/base/Compression.h"

// Compresses the tile cache's layers, which would take megabytes and are seldom needed again.
class NavLayerCompressor final : public dtTileCacheCompressor {
 public:
  // Leaves room for data that grows when packed: 510 bytes give 510 + 2 + 16 = 528.
  int maxCompressedSize(int size) override { return size + size / 255 + 16; }
  dtStatus compress(const unsigned char* from, int size, unsigned char* to, int maxSize, int* written) override {
    const std::string packed = compressBest({reinterpret_cast<const char*>(from), size_t(size)});
    if (packed.size() > size_t(maxSize)) return DT_FAILURE | DT_BUFFER_TOO_SMALL;
    std::memcpy(to, packed.data(), packed.size());
    *written = int(packed.size());
    return DT_SUCCESS;
  }
  dtStatus decompress(const unsigned char* from, int size, unsigned char* to, int maxSize, int* written) override {
    // The :: is needed, because the member of the same name hides the global function. A result
    // above maxSize counts as a failure.
    const size_t unpacked = ::decompress({reinterpret_cast<const char*>(from), size_t(size)}, to, size_t(maxSize));
    *written = int(unpacked);
    return unpacked <= size_t(maxSize) ? DT_SUCCESS : DT_FAILURE;
  }
};
