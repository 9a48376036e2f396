#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct PngImage;

// The size, channels and mipmap levels of an image.
struct PixelLayout {
  int width = 0, height = 0;
  int channels = 4;  // 4: RGBA, not premultiplied; 1: alpha of white
  int levels = 1;    // mipmap levels; each is half the size of the last, rounded down

  int LevelWidth(int level) const { return width >> level > 0 ? width >> level : 1; }
  int LevelHeight(int level) const { return height >> level > 0 ? height >> level : 1; }
  size_t RowSize(int level) const { return size_t(LevelWidth(level)) * size_t(channels); }  // bytes
  size_t LevelOffset(int level) const;  // in bytes; LevelOffset(levels) is the total size
};

// An image ready for upload, bottom row first. The content compiler writes all large images (texture pages, glyph
// atlases, backgrounds) in this format, and the game opens them as CompressedImage. Small single images stay PNG.
struct PixelFile : PixelLayout {
  std::vector<uint8_t> pixels;  // all levels, tightly packed

  static PixelFile From(const PngImage& png);
  const uint8_t* Level(int level) const { return pixels.data() + LevelOffset(level); }

  // Read returns false and leaves the image empty for a truncated or foreign file.
  std::string Write() const;
  bool Read(std::string_view bytes);
};
