#pragma once
#include <concepts>
#include <string>
#include <string_view>

#include "engine/base/Numbers.h"

// Builds the text of an on-screen report for developers. Booleans are written as True and False.
//
//   report.Line(free, " >= ", least, " free people:", free >= least);
class Report {
 public:
  template <class... Pieces>
  void Line(const Pieces&... pieces) {
    if (!m_text.empty()) m_text += '\n';
    (Add(pieces), ...);
  }
  const std::string& GetText() const { return m_text; }

 private:
  void Add(std::string_view text) { m_text += text; }
  void Add(std::same_as<bool> auto yes) { m_text += yes ? "True" : "False"; }
  void Add(std::floating_point auto number) { appendNumber(m_text, number); }
  void Add(std::same_as<int> auto number) { appendNumber(m_text, int64_t(number)); }

  std::string m_text;
};
