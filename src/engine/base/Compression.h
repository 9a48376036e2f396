#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// LZ4 compression. compressBest is slow and meant for the content compiler; decompressing is faster than reading the
// uncompressed bytes from disk.
std::string compressBest(std::string_view bytes);
std::string compressFast(std::string_view bytes);  // for use at run time; same format
// Returns the decompressed size. For corrupt input, or output beyond `maxSize` bytes, it returns an impossibly
// large value.
size_t decompress(std::string_view packed, void* to, size_t maxSize);
constexpr size_t kMaxCompressionSize = 0x7E000000;  // bytes, compressed or not
// An upper bound on the decompressed size. Check the size that a file claims against it before allocating.
constexpr size_t maxDecompressedSize(size_t packed) { return packed * 255; }
