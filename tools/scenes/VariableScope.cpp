/*
 * Resolves the variables in source lines. Substitute works on text and Evaluate on arithmetic;
 * Number does one after the other and turns a failure into a SourceError. GuardsHold reads the
 * same keys to decide whether a line applies.
 */
#include "VariableScope.h"

#include <algorithm>

#include "engine/base/Expression.h"
#include "engine/base/Text.h"

namespace screens {

Words split(const std::string& text, char at) {
  const std::vector<std::string_view> pieces = ::split(text, at);
  return {pieces.begin(), pieces.end()};
}

bool has(const Words& list, const std::string& word) { return std::find(list.begin(), list.end(), word) != list.end(); }

std::string join(const Words& words) {
  std::string all;
  for (auto& word : words) all += (all.empty() ? "" : " ") + word;
  return all;
}

std::optional<double> VariableScope::Evaluate(const std::string& text) const {
  // A key's text is evaluated in the scope stored with it, so its names and its i mean what they
  // meant there. That scope must outlive this one.
  return evaluateExpression(text, [this](std::string_view name) -> std::optional<double> {
    if (name == "i") return copyIndex;
    auto key = keys.find(std::string(name));
    return key == keys.end() ? std::nullopt : key->second.scope->Evaluate(key->second.text);
  });
}

float VariableScope::Number(const SourceLine& line, const std::string& text) const {
  // Text is pasted without brackets: with w as 3+4, "$w*2" is read as 3+4*2, while the bare name
  // in "w*2" is evaluated on its own first.
  const std::string word = Substitute(line, text);
  auto value = Evaluate(word);
  if (!value) throw SourceError(line, "\"" + word + "\" is not a number");
  return float(*value);
}

float VariableScope::Number(const SourceLine& line, const char* key, float otherwise) const {
  auto text = line.Find(key);
  // Only an absent key gives the fallback; a malformed number throws.
  return text ? Number(line, *text) : otherwise;
}

bool VariableScope::GuardsHold(const SourceLine& line) const {
  auto holds = [&](const std::string& term) {
    const auto colon = term.find(':');
    auto key = keys.find(term.substr(0, colon));
    if (key == keys.end()) throw SourceError(line, "the widget has no key \"" + term.substr(0, colon) + "\"");
    return colon == term.npos ? !key->second.text.empty() : key->second.text == term.substr(colon + 1);
  };
  return std::all_of(line.guards.begin(), line.guards.end(), [&](const std::string& guard) {
    // The "!" negates the whole guard: "!a|b" holds only if neither a nor b is set. All guards of
    // a line must hold.
    const bool isNegated = guard.starts_with('!');
    const Words terms = split(guard.substr(isNegated), '|');
    return isNegated != std::any_of(terms.begin(), terms.end(), holds);
  });
}

std::string VariableScope::Substitute(const SourceLine& line, std::string text) const {
  // The whole text is split, so "Box a|b" gives "Box a" and "b". Copies beyond the last choice
  // start over. Bars that come in with a key's text are not split.
  if (text.find('|') != text.npos) {
    const Words choices = split(text, '|');
    text = choices[size_t(copyIndex) % choices.size()];
  }
  for (size_t at = text.find('$'); at != text.npos; at = text.find('$', at)) {
    // The longest matching key wins, so "$width" is not taken for "$w" followed by "idth".
    const std::pair<const std::string, Variable>* longest = nullptr;
    for (auto& key : keys)
      if (text.compare(at + 1, key.first.size(), key.first) == 0 &&
          (!longest || key.first.size() > longest->first.size()))
        longest = &key;
    if (!longest) throw SourceError(line, "\"" + text.substr(at) + "\" is not a key of this widget");
    auto& value = longest->second.text;
    text.replace(at, longest->first.size() + 1, value);
    // Skips the inserted text, so a "$" in it is not expanded again. A "#" in it is still replaced
    // below.
    at += value.size();
  }
  for (size_t at = text.find('#'); at != text.npos; at = text.find('#', at)) {
    if (copyNumber.empty()) throw SourceError(line, "\"#\" is the number of a copy, but nothing is copied here");
    text.replace(at, 1, copyNumber);
  }
  return text;
}

}  // namespace screens
