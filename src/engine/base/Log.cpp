#include "engine/base/Log.h"

#include <cstdio>
#include <mutex>
#include <string>

namespace {

std::mutex s_lock;  // downloads write from a thread of their own
std::string s_last;
int s_repeats = 0;
LogListener s_listener = nullptr;

void write(bool isError, std::string_view text) {
  const std::lock_guard guard(s_lock);
  if (s_listener) s_listener(isError, text);
  if (text == s_last) {
    s_repeats++;
    return;
  }
  if (s_repeats) std::fprintf(stderr, "  (%d times more)\n", s_repeats);
  s_repeats = 0;
  s_last = text;
  std::fprintf(stderr, "%s%s\n", isError ? "Error: " : "", s_last.c_str());
}

}  // namespace

void logInfo(std::string_view text) { write(false, text); }
void logError(std::string_view text) { write(true, text); }
void setLogListener(LogListener listener) { s_listener = listener; }
