#pragma once
#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

struct PngImage;

// How the pixels of a picture are laid out.
struct PixelLayout {
  int width = 0, height = 0;
  int channels = 4;  // 4: red, green, blue, opacity, not multiplied; 1: opacity alone, the colour is white
  int levels = 1;    // further levels are half as large each, rounded down, for pictures that are drawn smaller

  int LevelWidth(int level) const { return width >> level > 0 ? width >> level : 1; }
  int LevelHeight(int level) const { return height >> level > 0 ? height >> level : 1; }
  size_t RowSize(int level) const { return size_t(LevelWidth(level)) * size_t(channels); }  // bytes
  size_t LevelOffset(int level) const;  // where a level begins; that of `levels` is the size of all
};

// A picture as the graphics card takes it, rows from the bottom up. The content compiler writes everything large in
// this form (texture pages, glyph sheets, full-screen pictures), and the game opens it as a CompressedImage; small
// pictures that are loaded one by one stay PNG.
struct PixelFile : PixelLayout {
  std::vector<uint8_t> pixels;  // level after level without gaps

  static PixelFile From(const PngImage& png);
  const uint8_t* Level(int level) const { return pixels.data() + LevelOffset(level); }

  // Reading gives false, and an empty picture, for anything that is not a whole file of this kind.
  std::string Write() const;
  bool Read(std::string_view bytes);
};
