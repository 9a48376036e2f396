#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

// PNG files. Pixels are bytes R, G, B, A, rows from the bottom up.
struct PngImage {
  int width = 0, height = 0;
  std::vector<uint32_t> pixels;

  // Returns false and leaves the image empty for an invalid or oversized PNG file.
  bool Read(std::string_view bytes);
  std::string Write() const;
};
