/*
 * Checks that a manual clock stands still between calls of Advance(), and that dates convert both
 * ways.
 */
#include <gtest/gtest.h>

#include "engine/base/Clock.h"

namespace {

TEST(Clock, AManualClockMovesOnlyByAdvance) {
  Clock::SetManual(true);
  Clock::SetDate(fromCalendar({2024, 2, 29, 23, 59, 59}));
  const double time = Clock::GetRealTime();
  EXPECT_EQ(localCalendar().day, 29);
  EXPECT_EQ(localCalendar().weekday, 4);
  // Passes the end of a leap February: 23:59:59 becomes half a second past midnight on 1 March.
  Clock::Advance(1.5);
  EXPECT_EQ(localCalendar().month, 3);
  EXPECT_EQ(localCalendar().second, 0);
  EXPECT_EQ(Clock::GetRealTime(), time + 1.5);
  Clock::SetManual(false);
  EXPECT_EQ(localCalendar().year, 2024) << "the clock continues from the date that was set";
}

TEST(Clock, ConvertsDatesBefore1970) {
  // Must be rounded down to -1, the last second of 1969. Cutting off the fraction would give 1970.
  const CalendarDate date = toCalendar(-0.5);
  EXPECT_EQ(date.year, 1969);
  EXPECT_EQ(date.second, 59);
  EXPECT_EQ(fromCalendar(date), -1);
}

}  // namespace
