/*
 * Pins the exact sequence that follows seed 7. The calls draw from one stream, so adding or
 * reordering them shifts the later values.
 */
#include <gtest/gtest.h>

#include "engine/base/Random.h"

namespace {

TEST(Random, ASeedGivesTheSameNumbersWithEveryCompiler) {
  Random::Seed(7);
  EXPECT_EQ(Random::Range(0, 1000), 487);
  EXPECT_FLOAT_EQ(Random::Range(0.f, 1.f), .0167882945f);
  const Vector3 point = Random::InsideUnitSphere();
  EXPECT_FLOAT_EQ(point.x, .801521361f);
  EXPECT_FLOAT_EQ(point.y, .165860593f);
  EXPECT_FLOAT_EQ(point.z, -.095116213f);
}

}  // namespace
