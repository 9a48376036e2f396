#pragma once
#include <string>
#include <string_view>
#include <vector>

// Helpers for ids, keys and data formats. They know ASCII only and leave other UTF-8 bytes as they are.

inline std::string toLower(std::string_view text) {
  std::string lower(text);
  for (char& c : lower)
    if (c >= 'A' && c <= 'Z') c = char(c - 'A' + 'a');
  return lower;
}

inline std::string_view trim(std::string_view text) {
  constexpr std::string_view kWhiteSpace = " \t\n\v\f\r";
  const size_t first = text.find_first_not_of(kWhiteSpace);
  return first == text.npos ? std::string_view() : text.substr(first, text.find_last_not_of(kWhiteSpace) - first + 1);
}

// Empty pieces are kept, so there is always one piece more than there are separators.
inline std::vector<std::string_view> split(std::string_view text, char separator) {
  std::vector<std::string_view> pieces;
  for (size_t end; (end = text.find(separator)) != text.npos; text.remove_prefix(end + 1))
    pieces.push_back(text.substr(0, end));
  pieces.push_back(text);
  return pieces;
}
