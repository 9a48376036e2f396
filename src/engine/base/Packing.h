#pragma once
#include <cstddef>
#include <string>
#include <string_view>

// Packs what the content compiler makes. Packing takes its time; unpacking is quicker than reading the plain bytes
// would be.
std::string packTightly(std::string_view bytes);
// Returns how many bytes there were, and a number that no caller can expect for damaged input and for more than `most`.
size_t unpack(std::string_view packed, void* to, size_t most);
// The most that packed bytes of this size can hold: ask before taking memory for what a file claims.
constexpr size_t mostUnpacked(size_t packed) { return packed * 255; }
