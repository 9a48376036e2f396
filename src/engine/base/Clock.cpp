#include "engine/base/Clock.h"

#include <chrono>
#include <cmath>
#include <ctime>

namespace {

double systemTime() {
  static const auto start = std::chrono::steady_clock::now();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}
double systemDate() {
  return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count();
}
[[maybe_unused]] const double s_started = systemTime();

float s_delta = 0, s_scale = 1;
int64_t s_frame = 0;
// The times at which the clocks were frozen, and the offsets added since.
bool s_isManual = false;
double s_stoppedTime = 0, s_stoppedDate = 0;
double s_addedTime = 0, s_addedDate = 0;

}  // namespace

float Clock::GetDelta() { return s_delta * s_scale; }
double Clock::GetRealTime() { return (s_isManual ? s_stoppedTime : systemTime()) + s_addedTime; }
int64_t Clock::GetFrame() { return s_frame; }
void Clock::SetTimeScale(float scale) { s_scale = scale; }

double Clock::GetDate() { return (s_isManual ? s_stoppedDate : systemDate()) + s_addedDate; }

int Clock::GetLocalOffset() {
  if (s_isManual) return 0;  // independent of the time zone
  const time_t date = time_t(GetDate());
  tm local{};
  return localtime_r(&date, &local) ? int(local.tm_gmtoff) : 0;
}

void Clock::BeginStep(float delta) {
  s_delta = delta;
  s_frame++;
}

void Clock::SetManual(bool manual) {
  // Switching modes must not make the time jump.
  const double time = GetRealTime(), date = GetDate();
  s_isManual = manual;
  s_stoppedTime = time;
  s_stoppedDate = date;
  s_addedTime = manual ? 0 : time - systemTime();
  s_addedDate = manual ? 0 : date - systemDate();
}

void Clock::SetDate(double secondsSince1970) {
  if (s_isManual) s_stoppedDate = secondsSince1970;
  s_addedDate = s_isManual ? 0 : secondsSince1970 - systemDate();
}

void Clock::Advance(double seconds) {
  s_addedTime += seconds;
  s_addedDate += seconds;
}

CalendarDate toCalendar(double secondsSince1970) {
  using namespace std::chrono;
  const auto whole = sys_seconds(seconds(int64_t(std::floor(secondsSince1970))));
  const auto midnight = floor<days>(whole);
  const year_month_day date(midnight);
  const hh_mm_ss time(whole - midnight);
  return {int(date.year()),
          int(unsigned(date.month())),
          int(unsigned(date.day())),
          int(time.hours().count()),
          int(time.minutes().count()),
          int(time.seconds().count()),
          int(weekday(midnight).c_encoding())};
}

double fromCalendar(const CalendarDate& date) {
  using namespace std::chrono;
  const sys_days midnight = year(date.year) / date.month / date.day;
  return double(midnight.time_since_epoch().count()) * 86400 + date.hour * 3600 + date.minute * 60 + date.second;
}
