#pragma once
#include <string_view>

// Logs to stderr. A line that repeats a recent one is counted instead of printed, so that a per-frame message does not
// bury the rest.
void logInfo(std::string_view text);
void logError(std::string_view text);

// Lets tests and the developer menu observe the log. Null removes the listener.
using LogListener = void (*)(bool isError, std::string_view text);
void setLogListener(LogListener listener);
