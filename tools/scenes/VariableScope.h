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
std::string join(const Words& words);  // joined with spaces

// The variables that a source line can use: the keys of the widget that is being expanded and the index of the copy.
struct VariableScope {
  struct Variable {
    std::string text;
    const VariableScope* scope;  // resolves the names in `text`
  };
  std::map<std::string, Variable> keys;
  int copyIndex = 0;
  std::string copyNumber;  // replaces "#"
  int callLine = 0;        // the line of the screen that uses the widget
  int nesting = 0;         // how many widgets surround the line

  // Evaluates an arithmetic expression. Returns nothing when the text is not one.
  std::optional<double> Evaluate(const std::string& text) const;
  float Number(const SourceLine& line, const std::string& text) const;
  // The number that a line's key has.
  float Number(const SourceLine& line, const char* key, float otherwise) const;

  // Checks the guards of a line: @key wants the key to be set, @key:word to have that value, and @!key not to be set.
  bool GuardsHold(const SourceLine& line) const;

  // Replaces "a|b|c" by the part for the current copy, "$key" by that key's text, and "#" by the copy's number.
  std::string Substitute(const SourceLine& line, std::string text) const;
};

}  // namespace screens
