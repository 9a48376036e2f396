#include <gtest/gtest.h>

#include "play/Program.h"

namespace {

// Players draw on a GPU, tests with a software rasteriser, which the game gives a rendering path of its own.
TEST(GpuPath, DrawsTheVillageLikeTheSoftwarePath) {
  Program program;
  const auto draw = [&](const std::string& file, std::vector<std::string> options) {
    const std::string path = program.GetPath(file);
    options.insert(options.end(),
                   {"--scene", "Village", "--size", "640x360", "--seed", "1", "--frames", "40", "--screenshot", path});
    EXPECT_EQ(program.Run(options), 0);
    EXPECT_EQ(program.GetErrors(), "");
    return ScreenshotImage(path);
  };
  const ScreenshotImage software = draw("software.png", {}), gpu = draw("gpu.png", {"--gpu-path"});
  EXPECT_LT(gpu.ShareThatDiffers(software, {0, 0, 1, 1}), .02f);
}

}  // namespace
