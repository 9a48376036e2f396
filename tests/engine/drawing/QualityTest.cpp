#include <gtest/gtest.h>

#include "engine/drawing/Quality.h"

namespace {

// Simulates frames on a machine that needs `full` milliseconds at full resolution, and `smooth` times as long with
// antialiasing. Returns how often the quality changed.
int play(Quality& quality, float full, int frames, float smooth = 3) {
  int changes = 0;
  for (int i = 0; i < frames; i++) {
    const Quality::Level& level = quality.GetLevel();
    changes += quality.AddFrameTime(full * level.scale * level.scale * (level.samples > 1 ? smooth : 1.f));
  }
  return changes;
}

TEST(Quality, FindsTheHighestLevelWithinTheFrameBudget) {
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

// The load screen stands until the level is found.
TEST(Quality, AVerySlowComputerFindsItsLevelWithinSeconds) {
  for (const float full : {500.f, 1000.f, 2000.f})
    for (const bool isSoftware : {true, false}) {
      Quality quality(isSoftware, 50);
      quality.AddFrameTime(4000);
      float waited = 0;
      for (; !quality.IsSettled(); waited += full) play(quality, full, 1, 1);
      EXPECT_LE(waited, 8000) << full;
      EXPECT_LT(quality.GetLevel().scale, .7f) << full;
    }
  Quality fast(true, 50);
  fast.AddFrameTime(10000);
  play(fast, 30, 60);
  EXPECT_EQ(fast.GetLevel().scale, 1) << "one slow frame at the start does not count";
}

TEST(Quality, IsReducedQuicklyAndRaisedSlowly) {
  Quality quality(true, 50);
  play(quality, 30, 60);
  EXPECT_EQ(play(quality, 70, 70), 1) << "slower frames reduce the quality by one level";
  EXPECT_EQ(play(quality, 14, 200), 0) << "a few fast frames change nothing";
  EXPECT_EQ(play(quality, 14, 200), 1) << "many fast frames raise it again";
  // Antialiasing is slightly too slow here, so it is retried less and less often.
  Quality atItsLimit(false, 25);
  const int first = play(atItsLimit, 20, 3000, 4), later = play(atItsLimit, 20, 3000, 4);
  EXPECT_GT(first, later);
}

}  // namespace
