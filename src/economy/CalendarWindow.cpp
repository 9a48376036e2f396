#include "economy/CalendarWindow.h"

#include <cmath>
#include <optional>

#include "engine/base/Clock.h"

static constexpr double kDay = 86400;

static int64_t dayNumber(double seconds) { return int64_t(std::floor(seconds / kDay)); }
static int64_t today() { return dayNumber(Clock::GetDate() + Clock::GetLocalOffset()); }

static std::optional<CalendarDate> readDay(std::string_view text) {
  const auto digit = [&](size_t at) { return text[at] >= '0' && text[at] <= '9' ? text[at] - '0' : -100; };
  if (text.size() != 5 || text[2] != '/') return std::nullopt;
  CalendarDate date;
  date.year = localCalendar().year;
  date.day = digit(0) * 10 + digit(1);
  date.month = digit(3) * 10 + digit(4);
  if (date.day < 1 || date.month < 1 || date.month > 12) return std::nullopt;
  const CalendarDate same = toCalendar(fromCalendar(date));  // 31/02 would come back as a day in March
  if (same.day != date.day || same.month != date.month) return std::nullopt;
  return date;
}

void CalendarWindow::Read(std::string_view startText, std::string_view endText) {
  const auto start = readDay(startText);
  auto end = readDay(endText);
  m_isSet = start && end;
  if (!m_isSet) return;
  m_start = dayNumber(fromCalendar(*start));
  m_end = dayNumber(fromCalendar(*end));
  if (m_end >= m_start) return;
  end->year++;
  m_end = dayNumber(fromCalendar(*end));
}

bool CalendarWindow::IsOpenToday() const { return m_isSet && today() >= m_start && today() <= m_end; }
int CalendarWindow::GetDaysLeft() const { return IsOpenToday() ? int(m_end - today()) + 1 : 0; }
