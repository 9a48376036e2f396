/*
 * Decodes small pictures in two file formats, then reads, mixes and changes their pixels, and
 * checks that damaged files give null.
 */
#include <gtest/gtest.h>

#include "engine/drawing/Png.h"
#include "engine/drawing/Texture.h"

namespace {

TEST(Texture, ReadsPngAndPackedPixelsAndNothingElse) {
  const PngPicture png{2, 2, {0xff0000ff, 0xff00ff00, 0xffff0000, 0x80ffffff}};
  PixelFile packed;
  packed.width = packed.height = 2, packed.channels = 1;
  // One channel is read as white with this alpha: 51 / 255 is .2, and the mean of the four is 102
  // / 255, or .4.
  packed.pixels = {0, 51, 102, 255};
  const auto colours = Texture::Decode("colours", png.Write()), mask = Texture::Decode("mask", packed.Write());
  ASSERT_TRUE(colours && mask);
  EXPECT_EQ(colours->GetPixel(0, 0), (Colour{1, 0, 0, 1})) << "the lowest row comes first";
  EXPECT_EQ(colours->GetPixel(9, -9), colours->GetPixel(1, 0)) << "outside is the nearest edge";
  EXPECT_EQ(mask->GetPixel(1, 0), (Colour{1, 1, 1, .2f}));
  EXPECT_NEAR(mask->Sample(.5f, .5f).a, .4f, .01f) << "mixed from all four";

  // Black does not fit into a mask of one channel, so the texture must hold full colours from here
  // on, with the other pixels unchanged.
  mask->SetPixel(0, 0, {0, 0, 0, 1});
  EXPECT_EQ(mask->GetPixel(0, 0), (Colour{0, 0, 0, 1}));
  EXPECT_EQ(mask->GetPixel(1, 0), (Colour{1, 1, 1, .2f}));

  const std::string whole = png.Write();
  for (const std::string& damaged :
       {std::string(), std::string("PNG"), whole.substr(0, whole.size() / 2), packed.Write().substr(0, 14)})
    EXPECT_EQ(Texture::Decode("damaged", damaged), nullptr);
}

}  // namespace
