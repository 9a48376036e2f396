/*
 * Writes integers as plain numbers, with thousands separators, or as durations in seconds.
 * FormatNumber picks the writer, and most time formats are rows of a pattern table that writeTime
 * interprets unit by unit. The table is indexed by the enum value, so both must keep the same
 * order.
 */
#include <cmath>
#include <iterator>

#include "Kiv/SVG/text/SVGText.h"

namespace {

// A time format. D, H, M and S stand for days, hours, minutes and seconds, and T for hours including the days. A
// doubled letter means at least two digits. Other characters belong to the unit before them.
struct TimePattern {
  const char* text;
  bool skipsZeros;  // starts with the first unit that is not zero
  int maxUnits = 4;
};
// The row with the null text only holds the place of its enum value. FormatNumber must handle that
// format before it reaches the table.
constexpr TimePattern kTimePatterns[] = {{"TT:MM", false},
                                         {"TT:MM:SS", false},
                                         {"DDd HHh MMm SSs", false},
                                         {"DDd HHh MMm", false},
                                         {"DDdHHhMMmSSs", false},
                                         {"DDdHHhMMm", false},
                                         {"Dd Hh Mm Ss", true},
                                         {"Dd Hh Mm", true},
                                         {"DdHhMmSs", true},
                                         {"DdHhMm", true},
                                         {"TTh MMm SSs", false},
                                         {"TTh MMm", false},
                                         {"TThMMmSSs", false},
                                         {"TThMMm", false},
                                         {"Th Mm Ss", true},
                                         {"Th Mm", true},
                                         {"ThMmSs", true},
                                         {"ThMm", true},
                                         {"DDd HHh MMm SSs", true, 1},
                                         {nullptr, false},  // rounded, see below
                                         {"Dd Hh Mm Ss", true, 2}};
constexpr int kFirstTime = SVGTextNumberFormat_HH_MM;
// Catches a missing or extra row, but not two rows in the wrong order.
static_assert(kFirstTime + std::size(kTimePatterns) == SVGTextNumberFormat_Total);

constexpr int kMinute = 60, kHour = 60 * kMinute, kDay = 24 * kHour;

// For 90000 seconds, D gives 1 and H gives 1, while T gives 25.
int unitOf(char letter, int seconds) {
  switch (letter) {
    case 'D':
      return seconds / kDay;
    case 'H':
      return seconds % kDay / kHour;
    case 'T':
      return seconds / kHour;
    case 'M':
      return seconds % kHour / kMinute;
    default:
      return seconds % kMinute;
  }
}

bool isUnit(char c) { return c >= 'A' && c <= 'Z'; }

std::string twoDigits(int value) {
  // The sign is taken off before padding, so -5 becomes "-05".
  const std::string digits = std::to_string(std::abs(value));
  return (value < 0 ? "-" : "") + (digits.size() < 2 ? "0" + digits : digits);
}

std::string writeTime(const TimePattern& pattern, int seconds) {
  std::string text;
  int units = 0;
  for (const char* at = pattern.text; *at && units < pattern.maxUnits;) {
    const char letter = *at;
    const bool isDoubled = at[1] == letter;
    const int value = unitOf(letter, seconds);
    at += isDoubled ? 2 : 1;
    const char* rest = at;
    while (*at && !isUnit(*at)) at++;
    // The last unit is never skipped, so 0 still gives "0s". Skipped units do not count towards
    // maxUnits: with "Dd Hh Mm Ss" and two units, 3661 drops the days and gives "1h 1m". Zeros
    // after the first written unit stay.
    if (pattern.skipsZeros && units == 0 && value < 1 && *at) continue;
    units++;
    text += isDoubled ? twoDigits(value) : std::to_string(value);
    text.append(rest, at);
  }
  while (!text.empty() && text.back() == ' ') text.pop_back();
  return text;
}

// Only the largest unit, rounded.
std::string writeRoundedTime(int seconds) {
  // Exact halves round to the even number under the default rounding mode. Thus 5400 seconds, 1.5
  // hours, give "2h", but 1800 give 0 hours and fall through to "30m". Minutes are cut off, not
  // rounded: 119 gives "1m".
  const int days = int(std::nearbyint(float(seconds) / kDay));
  const int hours = int(std::nearbyint(float(seconds - days * kDay) / kHour));
  const int rest = seconds - days * kDay - hours * kHour;
  if (days >= 1) return std::to_string(days) + "d";
  if (hours >= 1) return std::to_string(hours) + "h";
  if (rest >= kMinute) return std::to_string(rest / kMinute) + "m";
  return std::to_string(seconds % kMinute) + "s";
}

std::string writeSeparated(int value) {
  std::string text = std::to_string(value);
  // Keeps a comma from following the sign: -123456 becomes "-123,456", as the loop stops at index
  // 1.
  const int firstDigit = value < 0 ? 1 : 0;
  for (int at = int(text.size()) - 3; at > firstDigit; at -= 3) text.insert(size_t(at), ",");
  return text;
}

}  // namespace

std::string SVGText::FormatNumber(int value, SVGTextNumberFormat format) {
  if (format == SVGTextNumberFormat_General) return std::to_string(value);
  if (format == SVGTextNumberFormat_Separated) return writeSeparated(value);
  if (format == SVGTextNumberFormat_dD_hH_mM_sS_Longest) return writeRoundedTime(value);
  // SVGTextNumberFormat_Total, which marks the end of the enum, gives an empty string.
  if (format < kFirstTime || format >= SVGTextNumberFormat_Total) return {};
  return writeTime(kTimePatterns[format - kFirstTime], value);
}
