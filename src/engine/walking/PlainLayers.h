#pragma once
#include <cstring>
#include <recastnavigation/DetourTileCacheBuilder.h>

// The tile cache wants its layers packed by somebody. They are small and often needed: keep them as they are.
class PlainLayers final : public dtTileCacheCompressor {
 public:
  int maxCompressedSize(int size) override { return size; }
  dtStatus compress(const unsigned char* from, int size, unsigned char* to, int most, int* written) override {
    if (size > most) return DT_FAILURE | DT_BUFFER_TOO_SMALL;
    std::memcpy(to, from, size_t(size));
    *written = size;
    return DT_SUCCESS;
  }
  dtStatus decompress(const unsigned char* from, int size, unsigned char* to, int most, int* written) override {
    return compress(from, size, to, most, written);
  }
};
