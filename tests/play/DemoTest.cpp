#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/files/Json.h"
#include "play/Program.h"

namespace {

TEST(Demo, ShowsASailorWhoWalksRoundAFence) {
  Program program;
  const std::string script = program.Write("input.txt", "80 touch 0 began 50 320\n80 touch 0 ended 50 320\n");
  std::vector<std::string> options = {"--scene",  "Demo", "--size",  "640x360",
                                      "--frames", "400",  "--seed",  "1",
                                      "--input",  script, "--stats", program.GetPath("stats.json")};
  for (const char* frame : {"79", "150", "250", "400"}) {
    options.push_back("--screenshot");
    options.push_back(program.GetPath(frame) + "@" + frame);
  }
  ASSERT_EQ(program.Run(options), 0) << program.GetErrors();
  EXPECT_EQ(program.GetErrors(), "");
  const Picture before(program.GetPath("79")), fenced(program.GetPath("150")), rounding(program.GetPath("250")),
      after(program.GetPath("400"));

  const Rect button{.03f, .82f, .28f, .12f}, flames{.59f, .6f, .03f, .05f}, sparks{.57f, .66f, .09f, .14f};
  EXPECT_GT(before.ShareOf({.97f, .97f, .97f}, button), .04f) << "the button has no letters";
  EXPECT_GT(before.ShareOf({1, .6f, .15f}, flames, .25f), .1f) << "the fire is out";
  EXPECT_GT(before.ShareThatDiffers(fenced, sparks), .01f) << "no sparks fly";

  const Rect fence{.505f, .34f, .025f, .17f}, itsEnd{.515f, .48f, .035f, .08f}, goal{.655f, .42f, .04f, .11f};
  EXPECT_GT(fenced.ShareThatDiffers(before, fence), .3f) << "the button put up no fence";
  EXPECT_GT(rounding.ShareThatDiffers(after, itsEnd), .1f) << "he does not go round its end";
  EXPECT_GT(after.ShareThatDiffers(fenced, goal), .1f) << "he does not arrive";

  const Json stats = Json::Parse(files::read(program.GetPath("stats.json")).value_or(""));
  EXPECT_EQ(stats["frames"].AsInt(), 400);
  EXPECT_GT(stats["triangles"]["median"].AsInt(), 1000);
}

TEST(Demo, TheMenusComeAndGoUnderTheFinger) {
  Program program;
  std::string script;
  const auto tap = [&](int frame, const std::string& place) {
    for (const char* phase : {"began", "ended"})
      script += std::to_string(frame) + " touch 0 " + phase + " " + place + "\n";
  };
  tap(40, "30 229");    // the hourglass
  tap(70, "515 280");   // a recipe
  tap(100, "617 341");  // the panel's cross
  tap(130, "110 294");  // the plus beside the villagers
  tap(160, "378 118");  // yes
  std::vector<std::string> options = {"--scene",  "Menus", "--size",  "640x360",
                                      "--frames", "190",   "--input", program.Write("input.txt", script)};
  for (const char* frame : {"39", "47", "99", "129", "159", "190"})
    options.insert(options.end(), {"--screenshot", program.GetPath(frame) + "@" + frame});
  ASSERT_EQ(program.Run(options), 0) << program.GetErrors();
  EXPECT_EQ(program.GetErrors(), "");
  const Picture before(program.GetPath("39")), coming(program.GetPath("47")), crafting(program.GetPath("99")),
      closed(program.GetPath("129")), asked(program.GetPath("159")), after(program.GetPath("190"));

  const Rect list{.63f, .2f, .34f, .5f}, middle{.35f, .3f, .2f, .4f}, coins{.68f, .92f, .08f, .04f};
  const float entered = coming.ShareThatDiffers(before, list);
  EXPECT_TRUE(entered > .1f && entered < .95f) << "the panel does not slide in: " << entered;
  EXPECT_GT(crafting.ShareThatDiffers(before, middle), .95f) << "the recipe opened no tray";
  EXPECT_EQ(closed.ShareThatDiffers(before, list) + closed.ShareThatDiffers(before, middle), 0);
  EXPECT_GT(asked.ShareOf({.97f, .92f, .8f}, middle), .5f) << "no popup";
  EXPECT_EQ(after.ShareThatDiffers(before, middle), 0);
  EXPECT_EQ(closed.ShareThatDiffers(before, coins), 0);
  EXPECT_GT(after.ShareThatDiffers(before, coins), .02f) << "the purse shows the old number";
}

TEST(Program, SaysWhatIsWrongWithItsOptions) {
  Program program;
  EXPECT_EQ(program.Run({"--frames", "many"}), 2);
  EXPECT_EQ(program.GetErrors(), "tavrin: --frames needs N, not \"many\"\n");
  EXPECT_EQ(program.Run({"--scene", "Nowhere"}), 1);
}

}  // namespace
