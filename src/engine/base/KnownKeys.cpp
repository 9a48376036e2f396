/*
 * Compares a line's keys with a list and throws at the first one outside it; the message names the
 * possible keys, if there are some.
 */
#include "engine/base/KnownKeys.h"

#include <algorithm>

#include "engine/base/SourceLines.h"

void allowOnly(const SourceLine& line, const std::vector<std::string>& allowed) {
  for (auto& [key, value] : line.keys) {
    if (std::find(allowed.begin(), allowed.end(), key) != allowed.end()) continue;
    std::string known;
    for (const std::string& word : allowed) known += " " + word;
    throw SourceError(line, "\"" + line.word + "\" has no key \"" + key + "\"" +
                                (known.empty() ? "" : " (possible keys:" + known + ")"));
  }
}
