/*
 * Evaluates arithmetic by recursive descent, computing while it reads instead of building a tree.
 * Terms calls Factors, which calls Value, so * and / bind tighter than + and -; brackets and
 * arguments lead back to Terms. The methods share the position m_at. A failure clears m_good and
 * parsing goes on with a dummy value, so only Result has to check the flag.
 */
#include "engine/base/Expression.h"

#include <algorithm>
#include <charconv>

namespace {

constexpr int kMaxExpressionDepth = 100;  // nesting limit for brackets and unary signs

bool isNameLetter(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') || c == '_';
}

class Parser {
 public:
  Parser(std::string_view text, const NameValue& names, const FunctionValue& functions)
      : m_text(text), m_names(names), m_functions(functions) {}

  std::optional<double> Result() {
    const double result = Terms();
    if (!m_good || m_at != m_text.size() || m_text.empty()) return std::nullopt;
    return result;
  }

 private:
  bool Take(char c) {
    if (m_at >= m_text.size() || m_text[m_at] != c) return false;
    m_at++;
    return true;
  }

  // Adds up from the left, so 8-3-2 gives 5-2 = 3.
  double Terms() {
    double a = Factors();
    for (;;) {
      if (Take('+'))
        a += Factors();
      else if (Take('-'))
        a -= Factors();
      else
        return a;
    }
  }

  double Factors() {
    double a = Value();
    for (;;) {
      if (Take('*'))
        a *= Value();
      else if (Take('/'))
        a /= Value();
      else
        return a;
    }
  }

  double Value() {
    if (++m_depth > kMaxExpressionDepth) {
      m_good = false;
      // Jumping to the end makes each later Take fail, so the callers unwind without descending
      // again.
      m_at = m_text.size();
      return 0;
    }
    const double value = DeeperValue();
    m_depth--;
    return value;
  }

  double DeeperValue() {
    if (Take('-')) return -Value();
    if (Take('(')) {
      const double a = Terms();
      m_good &= Take(')');
      return a;
    }
    double number = 0;
    const char* end = m_text.data() + m_text.size();
    // The fixed format accepts no exponent: "2e3" is read as 2, and Result then fails because of
    // the remaining "e3".
    auto [rest, error] = std::from_chars(m_text.data() + m_at, end, number, std::chars_format::fixed);
    if (error == std::errc()) {
      m_at = size_t(rest - m_text.data());
      return number;
    }
    const size_t start = m_at;
    while (m_at < m_text.size() && isNameLetter(m_text[m_at])) m_at++;
    const std::string_view name = m_text.substr(start, m_at - start);
    std::optional<double> value;
    // A bracket straight after the name makes it a call; otherwise it is a variable.
    if (!name.empty() && Take('('))
      value = Call(name);
    else if (!name.empty() && m_names)
      value = m_names(name);
    m_good &= value.has_value();
    return value.value_or(0);
  }

  std::optional<double> Call(std::string_view name) {
    std::vector<double> arguments;
    // At least one argument is parsed, so empty brackets as in "f()" make the expression invalid.
    do arguments.push_back(Terms());
    while (Take(','));
    if (!Take(')')) return std::nullopt;
    if (arguments.size() == 2 && name == "min") return std::min(arguments[0], arguments[1]);
    if (arguments.size() == 2 && name == "max") return std::max(arguments[0], arguments[1]);
    return m_functions ? m_functions(name, arguments) : std::nullopt;
  }

  std::string_view m_text;
  const NameValue& m_names;
  const FunctionValue& m_functions;
  size_t m_at = 0;
  int m_depth = 0;
  bool m_good = true;
};

}  // namespace

std::optional<double> evaluateExpression(std::string_view text, const NameValue& names,
                                         const FunctionValue& functions) {
  return Parser(text, names, functions).Result();
}
