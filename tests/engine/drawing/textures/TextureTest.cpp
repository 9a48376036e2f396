/*
 * Decodes textures from the bytes of PNG and pixel files and checks the colours that come out. The
 * second test follows a larger texture through reading, uploading and reading again: it needs the
 * file on disk as well as the bytes, because later reads go back to the path given to the decoder.
 * A recording graphics class shows which sizes were uploaded.
 */
#include <gtest/gtest.h>
#include <unistd.h>

#include "RecordingGraphics.h"
#include "engine/drawing/textures/Png.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Files.h"

namespace {

TEST(Texture, ReadsPngAndPixelFilesOnly) {
  const PngImage png{2, 2, {0xff0000ff, 0xff00ff00, 0xffff0000, 0x80ffffff}};
  PixelFile packed;
  packed.width = packed.height = 2, packed.channels = 1;
  packed.pixels = {0, 51, 102, 255};
  const auto colours = Texture::Decode("colours", png.Write()), mask = Texture::Decode("mask", packed.Write());
  ASSERT_TRUE(colours && mask);
  EXPECT_EQ(colours->GetPixel(0, 0), (Colour{1, 0, 0, 1})) << "the lowest row comes first";
  EXPECT_EQ(colours->GetPixel(9, -9), colours->GetPixel(1, 0)) << "positions outside are clamped to the edge";
  // A single channel is read as the alpha of white, so 51 / 255 gives .2.
  EXPECT_EQ(mask->GetPixel(1, 0), (Colour{1, 1, 1, .2f}));
  // The mean of 0, 51, 102 and 255 is 102, which is .4 of 255.
  EXPECT_NEAR(mask->Sample(.5f, .5f).a, .4f, .01f) << "interpolated between all four pixels";

  // A one-channel mask cannot hold black, yet setting it must work and leave the neighbours as
  // they were.
  mask->SetPixel(0, 0, {0, 0, 0, 1});
  EXPECT_EQ(mask->GetPixel(0, 0), (Colour{0, 0, 0, 1}));
  EXPECT_EQ(mask->GetPixel(1, 0), (Colour{1, 1, 1, .2f}));

  const std::string whole = png.Write();
  for (const std::string& damaged :
       {std::string(), std::string("PNG"), whole.substr(0, whole.size() / 2), packed.Write().substr(0, 14)})
    EXPECT_EQ(Texture::Decode("damaged", damaged), nullptr);
}

TEST(Texture, LargeTexturesAreReadInAnyOrderAndUploadedAtTheSizeInWhichTheyAreDrawn) {
  PixelFile file;
  file.width = 1000, file.height = 600, file.channels = 1, file.levels = 3;
  file.pixels.resize(file.LevelOffset(file.levels));
  for (size_t i = 0; i < file.pixels.size(); i++) file.pixels[i] = uint8_t(i % 251);
  // The process id keeps test runs at the same time from sharing a file.
  const std::string path = ::testing::TempDir() + "large" + std::to_string(getpid()) + ".pixels";
  ASSERT_TRUE(files::replace(path, file.Write()));
  const auto texture = Texture::Decode("large", file.Write(), path);
  const auto readSome = [&](std::initializer_list<int> rows) {
    // Row 599 for example has index 599007, whose remainder by 251 is 121.
    for (const int y : rows) EXPECT_FLOAT_EQ(texture->GetPixel(7, y).a, float((y * 1000 + 7) % 251) / 255) << y;
  };
  readSome({599, 0});

  struct FakeGpu : RecordingGraphics {
    Id MakeTexture(const TextureDesc& form) override {
      widths.push_back(form.width);
      return RecordingGraphics::MakeTexture(form);
    }
    std::vector<int> widths;
  };
  Graphics::Set(std::make_unique<FakeGpu>());
  // The second request reuses the half size, and the last one is served by the full size.
  for (const auto shown : {Texture::eHalfSize, Texture::eHalfSize, Texture::eFullSize, Texture::eHalfSize})
    texture->GetGpuId(shown);
  EXPECT_EQ(static_cast<FakeGpu&>(Graphics::Get()).widths, (std::vector{500, 1000}))
      << "the full size is uploaded once, when it is needed";
  readSome({0, 261, 262, 524});  // from the file, since an upload frees its bytes
  files::remove(path);
}

}  // namespace
