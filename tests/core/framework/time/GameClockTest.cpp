#include <gtest/gtest.h>

#include "core/framework/PlatformUtils.h"
#include "core/framework/time/GameClock.h"
#include "engine/base/Clock.h"

namespace {

constexpr double kEight = 8 * 3600;  // the first second of game time

void setDate(double date) {
  Clock::SetManual(true);
  Clock::SetDate(date);
  GameClock::EndFrame();
}

TEST(GameClock, CountsWholeSecondsAndDays) {
  const struct {
    double date;
    int64_t time, day;
    int left;
  } cases[] = {{kEight, 0, 0, 57600},
               {kEight + 0.9, 0, 0, 57600},
               {kEight + 1, 1, 0, 57599},
               {0, -28800, 0, 86400},
               {86399, 57599, 0, 1},
               {86400, 57600, 1, 86400},
               {fromCalendar({2040, 1, 1, 12, 0, 0}), 2209003200, 25567, 43200}};  // more than 32 bits hold
  for (const auto& [date, time, day, left] : cases) {
    setDate(date);
    EXPECT_EQ(GameClock::GetGameTime(), time) << date;
    EXPECT_EQ(GameClock::GetGameDay(), day) << date;
    EXPECT_EQ(GameClock::GetTimeLeftCurrentGameDay(), left) << date;
  }
}

TEST(GameClock, IsConstantDuringAFrame) {
  setDate(kEight + 100);
  EXPECT_EQ(GameClock::GetGameTime(), 100);
  Clock::Advance(5);
  EXPECT_EQ(GameClock::GetGameTime(), 100);
  GameClock::FastForwardTime(86400);  // developers need not wait for the next frame
  EXPECT_EQ(GameClock::GetGameTime(), 86500);
  EXPECT_EQ(GameClock::GetGameDay(), 1);
  GameClock::EndFrame();
  EXPECT_EQ(GameClock::GetGameTime(), 86505);
}

}  // namespace
