#include "engine/base/Numbers.h"

#include <charconv>
#include <cmath>
#include <iterator>

template <class Number>
static bool read(std::string_view text, Number& value) {
  constexpr std::string_view blanks = " \t\r\n";
  const size_t first = text.find_first_not_of(blanks);
  if (first == std::string_view::npos) return false;
  text = text.substr(first, text.find_last_not_of(blanks) - first + 1);
  if (text.size() > 1 && text[0] == '+' && text[1] != '-') text.remove_prefix(1);
  Number number = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  if constexpr (std::is_floating_point_v<Number>)
    if (!std::isfinite(number)) return false;
  value = number;
  return true;
}

bool readNumber(std::string_view text, int& value) { return read(text, value); }
bool readNumber(std::string_view text, int64_t& value) { return read(text, value); }
bool readNumber(std::string_view text, float& value) { return read(text, value); }
bool readNumber(std::string_view text, double& value) { return read(text, value); }

template <class Number>
static void append(std::string& text, Number value) {
  char digits[64];
  // Left to itself, the shortest form of 100000 is 1e+05.
  const Number size = std::abs(value);
  const bool everyday = size == 0 || (size >= Number(1e-5) && size < Number(1e15));
  const auto form = everyday ? std::chars_format::fixed : std::chars_format::scientific;
  const auto end = std::to_chars(digits, std::end(digits), value, form).ptr;
  text.append(digits, size_t(end - digits));
}

void appendNumber(std::string& text, float value) { append(text, value); }
void appendNumber(std::string& text, double value) { append(text, value); }
void appendNumber(std::string& text, int64_t value) {
  char digits[24];
  const auto end = std::to_chars(digits, std::end(digits), value).ptr;
  text.append(digits, size_t(end - digits));
}
