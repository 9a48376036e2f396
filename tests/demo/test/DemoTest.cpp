#include <gtest/gtest.h>

#include "BuildPaths.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "play/Program.h"

namespace {

TEST(Demo, ShowsASailorWhoWalksRoundAFence) {
  Program program(demoPath());
  const std::string script = program.Write("input.txt", "80 touch 0 began 50 320\n80 touch 0 ended 50 320\n");
  std::vector<std::string> options = {"--size", "640x360", "--frames", "440",     "--seed",
                                      "1",      "--input", script,     "--stats", program.GetPath("stats.json")};
  for (const char* frame : {"79", "150", "250", "440"}) {
    options.push_back("--screenshot");
    options.push_back(program.GetPath(frame) + "@" + frame);
  }
  ASSERT_EQ(program.Run(options), 0) << program.GetErrors();
  EXPECT_EQ(program.GetErrors(), "");
  const ScreenshotImage before(program.GetPath("79")), fenced(program.GetPath("150")), rounding(program.GetPath("250")),
      after(program.GetPath("440"));

  const Rect button{.03f, .82f, .28f, .12f}, flames{.59f, .6f, .03f, .05f}, sparks{.57f, .66f, .09f, .14f};
  EXPECT_GT(before.ShareOf({.97f, .97f, .97f}, button), .04f) << "the button has no text";
  EXPECT_GT(before.ShareOf({1, .6f, .15f}, flames, .25f), .1f) << "the fire is out";
  EXPECT_GT(before.ShareThatDiffers(fenced, sparks), .01f) << "no sparks fly";

  const Rect fence{.505f, .34f, .025f, .17f}, itsEnd{.55f, .32f, .035f, .1f}, goal{.7f, .38f, .045f, .11f};
  EXPECT_GT(fenced.ShareThatDiffers(before, fence), .3f) << "the button did not show the fence";
  EXPECT_GT(rounding.ShareThatDiffers(after, itsEnd), .1f) << "the sailor does not walk round the end of the fence";
  EXPECT_GT(after.ShareThatDiffers(fenced, goal), .1f) << "the sailor does not arrive";

  const Json stats = Json::Parse(files::read(program.GetPath("stats.json")).value_or(""));
  EXPECT_EQ(stats["frames"].AsInt(), 440);
  EXPECT_GT(stats["triangles"]["median"].AsInt(), 1000);
}

}  // namespace
