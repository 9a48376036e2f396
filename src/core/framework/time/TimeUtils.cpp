/*
 * Subtracts the local offset, so 14:00 at an offset of 7200 becomes 12:00 UTC.
 */
#include "core/framework/time/TimeUtils.h"

#include <cmath>

double TimeUtils::ConvertToUnixTimestamp(const CalendarDate& localDate) {
  return std::floor(fromCalendar(localDate) - Clock::GetLocalOffset());
}

double TimeUtils::GetUnixTimeStamp() { return std::floor(Clock::GetDate()); }
