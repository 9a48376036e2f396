/*
 * Checks the numeric helpers against results worked out by hand. Rounding and colours are compared
 * exactly, while curves and angles get a tolerance because they go through inexact floating-point
 * steps. The overlap tests use a unit square as the fixed shape and move a second outline or a
 * circle around it.
 */
#include <cmath>
#include <gtest/gtest.h>

#include "core/framework/MathUtils.h"

namespace {

using Type = MathUtils::EasingType;

TEST(MathUtils, RoundsHalvesToEven) {
  // A number halfway between two multiples goes to the even multiple: 7.5 / 5 is 1.5, which
  // becomes 2 and so 10, while 2.5 becomes 2. A step of 0 returns the number unchanged.
  const double cases[][3] = {{2.5, 1, 2},  {3.5, 1, 4},    {-2.5, 1, -2}, {-3.5, 1, -4}, {7.4, 5, 5},
                             {7.5, 5, 10}, {-7.6, 5, -10}, {3.3, 0, 3.3}, {0.5, 1, 0}};
  for (const auto& [number, step, rounded] : cases) {
    EXPECT_EQ(MathUtils::RoundToNearest(number, step), rounded) << number;
    EXPECT_EQ(MathUtils::RoundToNearest(float(number), float(step)), float(rounded)) << number;
  }
}

TEST(MathUtils, MixesColours) {
  EXPECT_EQ(MathUtils::ColorFromHSV(120, 1, 1, 1), (Colour{0, 1, 0, 1}));
  EXPECT_EQ(MathUtils::ColorFromHSV(240, 1, 0.5f, 0), (Colour{0, 0, 0.5f, 0}));
  EXPECT_EQ(MathUtils::ColorFromHSV(77, 0, 0.5f, 1), (Colour{0.5f, 0.5f, 0.5f, 1}));
  EXPECT_EQ(MathUtils::ColorFromHSV(360, 1, 1, 1), (Colour{1, 0, 1, 1}));  // hues must be below 360
  // A progress of 7 stops at the target colour instead of overshooting it.
  EXPECT_EQ(MathUtils::QuickLerpColor({0, 0, 0, 0}, {1, 1, 1, 1}, 7), (Colour{1, 1, 1, 1}));
}

TEST(MathUtils, EasesAlongEveryCurve) {
  struct {
    // For Quadratic at 0.75, easing in gives 0.75² = 0.5625, easing out 1 - 0.25² = 0.9375, and
    // both together 1 - 2 · 0.25² = 0.875.
    Type type;
    double step;
    float in, out, inOut;
  } cases[] = {{Type::Step, 0.49, 0, 0, 0},
               {Type::Step, 0.5, 1, 1, 1},
               {Type::Linear, 0.3, 0.3f, 0.3f, 0.3f},
               {Type::Sine, 0.5, 0.292893f, 0.707107f, 0.5f},
               {Type::Quadratic, 0.5, 0.25f, 0.75f, 0.5f},
               {Type::Quadratic, 0.75, 0.5625f, 0.9375f, 0.875f},
               {Type::Cubic, 0.25, 0.015625f, 0.578125f, 0.0625f},
               {Type::Quartic, 0.75, 0.316406f, 0.996094f, 0.96875f},
               {Type::Quintic, 0.25, 0.000977f, 0.762695f, 0.015625f}};
  for (const auto& [type, step, in, out, inOut] : cases) {
    EXPECT_NEAR(MathUtils::Easing::EaseIn(step, type), in, 1e-5) << int(type);
    EXPECT_NEAR(MathUtils::Easing::EaseOut(step, type), out, 1e-5) << int(type);
    EXPECT_NEAR(MathUtils::Easing::EaseInOut(step, type), inOut, 1e-5) << int(type);
  }
  // With two types, the first shapes the half below 0.5 and the second the rest: Step is still 0
  // at 0.25, and Linear gives 0.75 at 0.75.
  EXPECT_FLOAT_EQ(MathUtils::Easing::EaseInOut(0.25, Type::Step, Type::Linear), 0);
  EXPECT_FLOAT_EQ(MathUtils::Easing::EaseInOut(0.75, Type::Step, Type::Linear), 0.75f);
  EXPECT_FLOAT_EQ(MathUtils::Easing::Ease(0.3, 0, Type::Quintic), 0.3f);
  // The sign picks the direction and the size the strength: -0.5 goes halfway from the linear 0.5
  // to the eased-out 0.75, which is 0.625.
  EXPECT_FLOAT_EQ(MathUtils::Easing::Ease(0.5, -0.5f, Type::Quadratic), 0.625f);
}

TEST(MathUtils, MeasuresBearingsFromStraightDown) {
  EXPECT_NEAR(MathUtils::GetBearing({0, -1, 0}), 0, 1e-6);
  EXPECT_NEAR(MathUtils::GetBearing({1, 0, 0}), kPi / 2, 1e-6);
  // Bearings run from 0 up to a full turn, so this is three quarters of a turn and not minus one
  // quarter.
  EXPECT_NEAR(MathUtils::GetBearing({-1, 0, 0}), kPi * 3 / 2, 1e-6);
  // Rounding may push the cosine of nearly parallel directions past 1.
  for (int i = 1; i < 500; ++i) {
    const Vector3 direction = normalised(Vector3(float(i), float(i * 7 % 13), float(i % 5)));
    EXPECT_FALSE(std::isnan(MathUtils::GetBearing(direction * 3.f, direction))) << i;
  }
}

TEST(MathUtils, DetectsOverlappingOutlines) {
  auto square = [](float x, float y) {
    // The first corner is repeated at the end, so each pair of neighbouring points is an edge,
    // including the closing one.
    return std::vector<Vector2>{{x, y}, {x + 1, y}, {x + 1, y + 1}, {x, y + 1}, {x, y}};
  };
  const auto at = square(0, 0);
  EXPECT_TRUE(MathUtils::SeperatingAxisHitTest(at, square(0.9f, 0.9f)));
  // Sharing an edge is not an overlap.
  EXPECT_FALSE(MathUtils::SeperatingAxisHitTest(at, square(1, 0)));
  EXPECT_FALSE(MathUtils::SeperatingAxisHitTest(at, square(3, 0)));
  // Outlines without an area never hit, even when their points lie inside the square.
  EXPECT_FALSE(MathUtils::SeperatingAxisHitTest(at, std::vector<Vector2>{{0.5f, 0.5f}}));
  EXPECT_FALSE(MathUtils::SeperatingAxisHitTest(at, std::vector<Vector2>{{0, 0}, {0, 0}, {1, 1}}));

  Vector2 wayOut;
  // The nearest corner (1, 1) is 0.2 · √2, about 0.28, from the centre and so within the radius.
  // The way out points diagonally away from the square.
  EXPECT_TRUE(MathUtils::SeperatingAxisHitTest(at, {1.2f, 1.2f}, 0.5f, wayOut));
  EXPECT_GT(wayOut.x, 0);
  EXPECT_FLOAT_EQ(wayOut.x, wayOut.y);
  EXPECT_FALSE(MathUtils::SeperatingAxisHitTest(at, {1.4f, 1.4f}, 0.5f, wayOut));  // near the corner, clear of it
}

}  // namespace
