#pragma once
#include <string>
#include <string_view>

// Returns whether a name matches a pattern with at most one * as a wildcard. `wildcardText` receives the text that the
// wildcard stands for.
inline bool matchesWildcard(std::string_view name, std::string_view pattern, std::string* wildcardText = nullptr) {
  const size_t star = pattern.find('*');
  if (star == pattern.npos) return name == pattern;
  const std::string_view head = pattern.substr(0, star), tail = pattern.substr(star + 1);
  if (name.size() < head.size() + tail.size() || !name.starts_with(head) || !name.ends_with(tail)) return false;
  if (wildcardText) *wildcardText = name.substr(star, name.size() - head.size() - tail.size());
  return true;
}
