#include <algorithm>
#include <functional>
#include <gtest/gtest.h>

#include "engine/input/FlickMeter.h"

namespace {

constexpr float kStep = .025f;  // seconds

// Returns the speed with which a finger lifts that is pressed at 0 seconds. Events are read regularly, first after a
// part of the interval.
float flick(float interval, float firstPart, float lift, const std::function<float(float seconds)>& position) {
  FlickMeter meter;
  meter.Press();
  for (float read = interval * firstPart; read < lift; read += interval) {
    meter.Move({0, position(read)});
    meter.EndReading(interval);
  }
  meter.Move({0, position(lift)});
  return meter.Lift(interval).y;
}

TEST(FlickMeter, EqualFlicksAreEquallyFastWhereverBetweenTwoReadingsTheyEnd) {
  // The shortest flick lasts two readings, so that one of its intervals is a full one.
  struct Case {
    int steps;  // between two readings
    float slowest;
  };
  for (const auto& [steps, slowest] : {Case{1, 1}, {2, 1}, {3, 1}, {5, .6f}, {13, .25f}})
    for (float part = 0; part < 1; part += .05f) {
      const float speed = flick(float(steps) * kStep, part, .151f, [](float seconds) { return 1000 * seconds; });
      EXPECT_GT(speed, 990 * slowest) << steps << " steps, " << part;
      EXPECT_LT(speed, 1010) << steps << " steps, " << part;
    }
}

TEST(FlickMeter, AFingerThatRestedFlingsNothing) {
  for (const int steps : {1, 2, 3, 5, 13}) {
    const float interval = float(steps) * kStep;
    for (float part = 0; part < 1; part += .05f)
      EXPECT_EQ(
          flick(interval, part, .15f + 2 * interval, [](float seconds) { return 1000 * std::min(seconds, .15f); }), 0)
          << steps << " steps, " << part;
  }
}

TEST(FlickMeter, AFingerThatTurnedBackFlingsBack) {
  const auto turnsAtTenth = [](float seconds) { return 1000 * (.1f - std::abs(seconds - .1f)); };
  for (const int steps : {1, 2})
    for (float part = 0; part < 1; part += .05f)
      EXPECT_LT(flick(float(steps) * kStep, part, .2f, turnsAtTenth), -900) << steps << " steps, " << part;
}

}  // namespace
