/*
 * Passes each message to the listener, then prints it unless its text is among the eight
 * remembered lines. These form a ring in which a new text replaces the oldest.
 */
#include "engine/base/Log.h"

#include <array>
#include <cstdio>
#include <mutex>
#include <string>

namespace {

struct Line {
  std::string text;
  int repeats = 0;
};
std::mutex s_lock;  // requests may run on threads of their own
std::array<Line, 8> s_recent;
size_t s_oldest = 0;
LogListener s_listener = nullptr;

void write(bool isError, std::string_view text) {
  const std::lock_guard guard(s_lock);
  // The listener runs while the lock is held, so it must not log anything itself.
  if (s_listener) s_listener(isError, text);
  for (Line& line : s_recent)
    if (line.text == text) {
      line.repeats++;
      return;
    }
  Line& line = s_recent[s_oldest];
  s_oldest = (s_oldest + 1) % s_recent.size();
  // Repeats are reported only now, when their line leaves the ring.
  if (line.repeats) std::fprintf(stderr, "(%d times more) %s\n", line.repeats, line.text.c_str());
  line = {std::string(text), 0};
  std::fprintf(stderr, "%s%s\n", isError ? "Error: " : "", line.text.c_str());
}

}  // namespace

void logInfo(std::string_view text) { write(false, text); }
void logError(std::string_view text) { write(true, text); }
void setLogListener(LogListener listener) { s_listener = listener; }
