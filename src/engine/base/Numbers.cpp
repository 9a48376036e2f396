/*
 * Converts with std::from_chars and std::to_chars, which ignore the locale. Each readNumber goes
 * through one template that assigns the output only after all checks have passed. The append
 * functions write into a local buffer with writeNumber and copy the digits from there.
 */
#include "engine/base/Numbers.h"

#include <charconv>
#include <cmath>

#include "engine/base/Text.h"

template <class Number>
static bool read(std::string_view text, Number& value) {
  text = trim(text);
  // from_chars rejects a leading plus, so it is removed here. In "+-5" it stays, so that the text
  // fails.
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // from_chars also accepts "inf" and "nan".
  if constexpr (std::is_floating_point_v<Number>)
    if (!std::isfinite(number)) return false;
  value = number;
  return true;
}

bool readNumber(std::string_view text, int& value) { return read(text, value); }
bool readNumber(std::string_view text, int64_t& value) { return read(text, value); }
bool readNumber(std::string_view text, float& value) { return read(text, value); }
bool readNumber(std::string_view text, double& value) { return read(text, value); }

char* writeNumber(char* to, int64_t value) {
  char* const end = to + kLongestNumber;
  // 32-bit numbers are faster to convert, and most are that small.
  return value >= 0 && value <= UINT32_MAX ? std::to_chars(to, end, uint32_t(value)).ptr
                                           : std::to_chars(to, end, value).ptr;
}

template <class Number>
static char* writeShortest(char* to, Number value) {
  // By default the shortest form of 100000 would be 1e+05.
  const Number size = std::abs(value);
  // These bounds also keep fixed notation within kLongestNumber: a double such as
  // -0.000012345678901234567 takes 24 characters. Infinity and NaN fall to the other form.
  const bool isOrdinary = size == 0 || (size >= Number(1e-5) && size < Number(1e15));
  const auto form = isOrdinary ? std::chars_format::fixed : std::chars_format::scientific;
  return std::to_chars(to, to + kLongestNumber, value, form).ptr;
}

char* writeNumber(char* to, double value) { return writeShortest(to, value); }

char* writeNumber(char* to, float value) {
  // Fast path: a decimal of up to six digits identifies a float uniquely, so the shortest-form search can be skipped.
  constexpr int kLimit = 1000000;
  // The comparison is false for NaN too, so lround sees only values that fit.
  const int thousandths = std::abs(value) < 1000 ? int(std::lround(value * 1000)) : kLimit;
  // Zero, tiny values and numbers with more than three decimals go the slow way; the division
  // proves that the decimal reads back as the same float.
  if (thousandths == 0 || std::abs(thousandths) >= kLimit || float(thousandths) / 1000 != value)
    return writeShortest(to, value);
  if (value < 0) *to++ = '-';
  // For -2.05, thousandths is -2050, so whole is 2 and rest is 50. The digits 0 and 5 follow the
  // point, and the final zero is dropped.
  const int whole = std::abs(thousandths) / 1000, rest = std::abs(thousandths) % 1000;
  to = writeNumber(to, int64_t(whole));
  if (!rest) return to;
  *to++ = '.';
  *to++ = char('0' + rest / 100);
  if (rest % 100) *to++ = char('0' + rest / 10 % 10);
  if (rest % 10) *to++ = char('0' + rest % 10);
  return to;
}

template <class Number>
static void append(std::string& text, Number value) {
  char digits[kLongestNumber];
  text.append(digits, writeNumber(digits, value));
}
void appendNumber(std::string& text, int64_t value) { append(text, value); }
void appendNumber(std::string& text, float value) { append(text, value); }
void appendNumber(std::string& text, double value) { append(text, value); }
