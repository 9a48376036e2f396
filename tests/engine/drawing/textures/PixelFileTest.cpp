#include <array>
#include <gtest/gtest.h>

#include "engine/drawing/textures/PixelFile.h"

namespace {

PixelFile somePicture(int width, int height, int channels, int levels) {
  PixelFile picture;
  picture.width = width, picture.height = height, picture.channels = channels, picture.levels = levels;
  picture.pixels.resize(picture.LevelOffset(levels));
  for (size_t i = 0; i < picture.pixels.size(); i++) picture.pixels[i] = uint8_t(i * i >> 3);
  return picture;
}

TEST(PixelFile, KeepsEveryLevelOfAnySize) {
  for (auto [width, height, channels, levels] :
       {std::array{7, 5, 4, 4}, {1, 1, 1, 1}, {300, 2, 1, 3}, {64, 64, 4, 1}, {500, 300, 4, 3}}) {
    const PixelFile picture = somePicture(width, height, channels, levels);
    PixelFile read;
    ASSERT_TRUE(read.Read(picture.Write()));
    EXPECT_EQ(read.width, width);
    EXPECT_EQ(read.height, height);
    EXPECT_EQ(read.channels, channels);
    EXPECT_EQ(read.levels, levels);
    EXPECT_EQ(read.pixels, picture.pixels);
  }
  EXPECT_EQ(somePicture(7, 5, 4, 4).pixels.size(), (35u + 3 * 2 + 1 + 1) * 4);
}

TEST(PixelFile, RefusesWhatIsCutShortOrSpoiled) {
  const std::string good = somePicture(40, 30, 4, 2).Write();
  for (size_t length = 0; length < good.size(); length++) {
    PixelFile read;
    EXPECT_FALSE(read.Read(good.substr(0, length))) << length;
    EXPECT_TRUE(read.pixels.empty());
  }
  for (size_t at = 0; at < good.size(); at++)
    for (char value : {'\0', '\x7f', '\xff'}) {
      std::string spoiled = good;
      spoiled[at] = value;
      PixelFile read;
      if (read.Read(spoiled)) {
        EXPECT_EQ(read.pixels.size(), read.LevelOffset(read.levels));
      }
    }
}

}  // namespace
