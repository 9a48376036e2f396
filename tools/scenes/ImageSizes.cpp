/*
 * Records the width and height of SVG and PNG files from their first 400 bytes, without decoding
 * the images. Sizes are kept by file name without folder or extension, so of two files with the
 * same stem the one visited last counts.
 */
#include "ImageSizes.h"

#include <cstdlib>
#include <filesystem>
#include <fstream>

namespace screens {

// The leading blank keeps "width" from matching inside "stroke-width". Parsing stops at a unit, so
// "120px" gives 120; a missing attribute gives 0.
static float svgAttribute(const std::string& head, const std::string& name) {
  auto at = head.find(" " + name + "=\"");
  return at == head.npos ? 0.f : std::strtof(head.c_str() + head.find('"', at) + 1, nullptr);
}

// The cast prevents sign extension of bytes above 127. The bytes 0, 0, 1, 44 give 256 + 44 = 300.
static float bigEndianNumber(const std::string& head, size_t at) {
  unsigned number = 0;
  for (char byte : head.substr(at, 4)) number = number << 8 | static_cast<unsigned char>(byte);
  return float(number);
}

void ImageSizes::AddFolder(const std::string& path) {
  // A PNG starts with an 8-byte signature, then the length and type of the header chunk, 4 bytes
  // each; the width and height follow.
  constexpr size_t kPngWidthAt = 16, kPngHeightAt = 20;
  for (auto& file : std::filesystem::recursive_directory_iterator(path)) {
    const bool isPng = file.path().extension() == ".png";
    if (!isPng && file.path().extension() != ".svg") continue;
    std::ifstream in(file.path(), std::ios::binary);
    std::string head(400, ' ');
    in.read(head.data(), 400);
    m_sizes[file.path().stem()] =
        isPng ? std::pair(bigEndianNumber(head, kPngWidthAt), bigEndianNumber(head, kPngHeightAt))
              : std::pair(svgAttribute(head, "width"), svgAttribute(head, "height"));
  }
}

const std::pair<float, float>* ImageSizes::Find(const std::string& name) const {
  auto entry = m_sizes.find(name);
  return entry == m_sizes.end() ? nullptr : &entry->second;
}

}  // namespace screens
