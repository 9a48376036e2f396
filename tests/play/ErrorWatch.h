#pragma once
#include <algorithm>
#include <gtest/gtest.h>
#include <string>
#include <vector>

#include "engine/base/Log.h"

// Fails the running test when an error is logged, once for each distinct message.
class ErrorWatch {
 public:
  ErrorWatch() { setLogListener(OnLog); }
  ~ErrorWatch() {
    setLogListener(nullptr);
    s_allowed.clear();
  }
  void Allow(std::string text) { s_allowed.push_back(std::move(text)); }

 private:
  static void OnLog(bool isError, std::string_view line) {
    const auto isInLine = [&](const std::string& text) { return line.find(text) != line.npos; };
    if (!isError || std::ranges::any_of(s_allowed, isInLine)) return;
    s_allowed.emplace_back(line);
    ADD_FAILURE() << "The game logged an error: " << line;
  }

  static inline std::vector<std::string> s_allowed;
};
