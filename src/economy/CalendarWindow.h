#pragma once
#include <cstdint>
#include <string_view>

// A range of days in the device's calendar, from "dd/MM" to "dd/MM" of the current year. It includes both days. An end
// before the start is in the next year.
class CalendarWindow {
 public:
  // Sets the range if both texts are days that exist this year.
  void Read(std::string_view start, std::string_view end);
  bool IsSet() const { return m_isSet; }
  bool IsOpenToday() const;
  int GetDaysLeft() const;  // 1 on the last day, 0 when closed

 private:
  bool m_isSet = false;
  int64_t m_start = 0, m_end = 0;  // days since 1970
};
