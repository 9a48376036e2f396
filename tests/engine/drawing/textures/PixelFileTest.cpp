/*
 * Writes images of various sizes to strings and reads them back, whole, cut off or with a changed
 * byte. A failed read must leave no pixels, and a successful one must have as many as its header
 * implies.
 */
#include <array>
#include <gtest/gtest.h>

#include "engine/drawing/textures/PixelFile.h"

namespace {

PixelFile makeImage(int width, int height, int channels, int levels) {
  PixelFile image;
  image.width = width, image.height = height, image.channels = channels, image.levels = levels;
  // The offset of the level after the last one is the total size.
  image.pixels.resize(image.LevelOffset(levels));
  for (size_t i = 0; i < image.pixels.size(); i++) image.pixels[i] = uint8_t(i * i >> 3);
  return image;
}

TEST(PixelFile, KeepsAllMipLevelsAtAnySize) {
  for (auto [width, height, channels, levels] :
       {std::array{7, 5, 4, 4}, {1, 1, 1, 1}, {300, 2, 1, 3}, {64, 64, 4, 1}, {500, 300, 4, 3}}) {
    const PixelFile image = makeImage(width, height, channels, levels);
    PixelFile read;
    ASSERT_TRUE(read.Read(image.Write()));
    EXPECT_EQ(read.width, width);
    EXPECT_EQ(read.height, height);
    EXPECT_EQ(read.channels, channels);
    EXPECT_EQ(read.levels, levels);
    EXPECT_EQ(read.pixels, image.pixels);
  }
  // Sizes are halved, rounded down and kept at 1 or more: 7x5, 3x2, 1x1, 1x1, with four bytes per
  // pixel.
  EXPECT_EQ(makeImage(7, 5, 4, 4).pixels.size(), (35u + 3 * 2 + 1 + 1) * 4);
}

TEST(PixelFile, RejectsTruncatedAndCorruptedFiles) {
  const std::string good = makeImage(40, 30, 4, 2).Write();
  for (size_t length = 0; length < good.size(); length++) {
    PixelFile read;
    EXPECT_FALSE(read.Read(good.substr(0, length))) << length;
    EXPECT_TRUE(read.pixels.empty());
  }
  for (size_t at = 0; at < good.size(); at++)
    for (char value : {'\0', '\x7f', '\xff'}) {
      std::string corrupted = good;
      corrupted[at] = value;
      PixelFile read;
      // The new value may equal the old byte, so a successful read is no error here.
      if (read.Read(corrupted)) {
        EXPECT_EQ(read.pixels.size(), read.LevelOffset(read.levels));
      }
    }
}

}  // namespace
