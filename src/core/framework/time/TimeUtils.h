#pragma once
#include "engine/base/Clock.h"

// Dates as seconds since 1970-01-01 00:00 UTC and back.
struct TimeUtils {
  static CalendarDate ConvertFromUnixTimestamp(double timestamp) { return toCalendar(timestamp); }
  // The date is in local time. Returns whole seconds.
  static double ConvertToUnixTimestamp(const CalendarDate& localDate);
  static double GetUnixTimeStamp();
};
