#pragma once
#include <cstdint>

// The game's clock. Its step time is constant throughout a frame.
//
// The game steps 40 times a second, and some motion is defined per step. With --fixed-step and in tests, the date and
// the real time follow the steps instead of the system clock.
class Clock {
 public:
  static constexpr float kStep = 1.f / 40;  // seconds

  static float GetDelta();      // seconds since the last step
  static double GetRealTime();  // seconds since the program started
  static int64_t GetFrame();    // steps so far
  static void SetTimeScale(float scale);

  // The device's date and time, seconds since 1970-01-01 00:00 UTC, and how far local time is ahead of it.
  static double GetDate();
  static int GetLocalOffset();

  // For the frame loop and tests. A manual clock moves only through Advance and SetDate.
  static void BeginStep(float delta);
  static void SetManual(bool manual);
  static void SetDate(double secondsSince1970);
  static void Advance(double seconds);
};

// A calendar date and time.
struct CalendarDate {
  int year = 1970, month = 1, day = 1, hour = 0, minute = 0, second = 0;
  int weekday = 4;  // 0 is Sunday
};
CalendarDate toCalendar(double secondsSince1970);
double fromCalendar(const CalendarDate& date);
inline CalendarDate localCalendar() { return toCalendar(Clock::GetDate() + Clock::GetLocalOffset()); }
