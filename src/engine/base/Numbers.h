#pragma once
#include <cstdint>
#include <string>
#include <string_view>

// Numbers as text, always in the invariant form ("0.5") whatever language the player's machine speaks.

// The number that a text holds as a whole; blanks around it and a leading "+" are allowed. False, and the value stays,
// for every other text, for a number out of range and for "not a number".
bool readNumber(std::string_view text, int& value);
bool readNumber(std::string_view text, int64_t& value);
bool readNumber(std::string_view text, float& value);
bool readNumber(std::string_view text, double& value);

// The shortest text that reads back as the same number. Everyday sizes have no exponent.
void appendNumber(std::string& text, int64_t value);
void appendNumber(std::string& text, float value);
void appendNumber(std::string& text, double value);

// The same into a place with room for kLongestNumber characters; returns its end.
inline constexpr size_t kLongestNumber = 32;
char* writeNumber(char* to, int64_t value);
char* writeNumber(char* to, float value);
char* writeNumber(char* to, double value);
