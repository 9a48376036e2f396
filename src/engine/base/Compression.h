#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Packs what the content compiler makes. Packing takes its time; unpacking is quicker than reading the plain bytes
// would be.
std::string compressBest(std::string_view bytes);
std::string compressFast(std::string_view bytes);  // for the running game; unpacks the same way
// Returns how many bytes there were, and a number that no caller can expect for damaged input and for more than `most`.
size_t decompress(std::string_view packed, void* to, size_t most);
constexpr size_t kMaxCompressionSize = 0x7E000000;  // bytes, packed or plain
// The most that packed bytes of this size can hold: ask before taking memory for what a file claims.
constexpr size_t maxDecompressedSize(size_t packed) { return packed * 255; }
