#include <gtest/gtest.h>

#include "engine/drawing/Quality.h"

namespace {

// Plays pictures on a machine that takes `full` milliseconds for one of full size and `smooth` times as long for smooth
// edges.
int play(Quality& quality, float full, int pictures, float smooth = 3) {
  int changes = 0;
  for (int i = 0; i < pictures; i++) {
    const Quality::Level& level = quality.GetLevel();
    changes += quality.Took(full * level.scale * level.scale * (level.samples > 1 ? smooth : 1.f));
  }
  return changes;
}

TEST(Quality, FindsTheRichestLevelThatKeepsWithinItsTime) {
  struct Case {
    float full, scale;
    int samples;
  };
  for (const Case& c : {Case{5, 1, 1}, {30, 1, 1}, {70, .75f, 1}, {1000, .5f, 1}}) {
    Quality quality(true, 50);
    play(quality, c.full, 60);
    EXPECT_TRUE(quality.IsSettled()) << c.full;
    EXPECT_EQ(quality.GetLevel().scale, c.scale) << c.full;
    EXPECT_EQ(quality.GetLevel().samples, c.samples) << c.full;
  }
}

TEST(Quality, GoesDownSoonAndUpSeldom) {
  Quality quality(true, 50);
  play(quality, 30, 60);
  EXPECT_EQ(play(quality, 70, 70), 1) << "a larger village: one level down";
  EXPECT_EQ(play(quality, 14, 200), 0) << "a short rest changes nothing";
  EXPECT_EQ(play(quality, 14, 200), 1) << "a long one does";
  // Smooth edges are just too much here: they are tried ever more rarely.
  Quality atItsLimit(false, 25);
  const int first = play(atItsLimit, 20, 3000, 4), later = play(atItsLimit, 20, 3000, 4);
  EXPECT_GT(first, later);
}

}  // namespace
