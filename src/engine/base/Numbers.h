#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Locale-independent conversion between numbers and text.

// Parses the whole text as a number; surrounding spaces and a leading "+" are allowed. Returns false and leaves `value`
// unchanged for anything else, including overflow and NaN.
bool readNumber(std::string_view text, int& value);
bool readNumber(std::string_view text, int64_t& value);
bool readNumber(std::string_view text, float& value);
bool readNumber(std::string_view text, double& value);

// Appends the shortest text that reads back as the same number. Only very large and very small numbers have an
// exponent.
void appendNumber(std::string& text, int64_t value);
void appendNumber(std::string& text, float value);
void appendNumber(std::string& text, double value);

// Writes the same text into a buffer of at least kLongestNumber characters, and returns its end.
inline constexpr size_t kLongestNumber = 32;
char* writeNumber(char* to, int64_t value);
char* writeNumber(char* to, float value);
char* writeNumber(char* to, double value);
