#pragma once
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/KnownKeys.h"
#include "engine/base/SourceLines.h"

namespace screens {

using Words = std::vector<std::string>;

Words split(const std::string& text, char at);
bool has(const Words& list, const std::string& word);
std::string listed(const Words& words);  // with blanks between

// What the names in a line stand for: the keys of the widget that is being built and the number of the copy.
struct Scope {
  struct Word {
    std::string text;
    const Scope* from;  // the scope in which its own names count
  };
  std::map<std::string, Word> keys;
  int copy = 0;
  std::string count;  // that "#" stands for
  int usedAt = 0;     // line of the screen that uses the widget
  int depth = 0;      // of widgets in widgets

  std::optional<double> Sum(const std::string& text) const;
  float Number(const SourceLine& line, const std::string& text) const;
  // The number under a key of a line.
  float Number(const SourceLine& line, const char* key, float otherwise) const;

  // Guards: @key holds when the widget's key is set, @key:word when it says so, @!key when not.
  bool Allows(const SourceLine& line) const;

  // "a|b|c" gives each copy its own, "$key" a key of the widget, "#" the copy's number.
  std::string Fill(const SourceLine& line, std::string text) const;
};

}  // namespace screens
