#pragma once
#include <string_view>

// The program's own log, on the error stream. A line that was among the last few is counted instead of repeated, so
// that a complaint of every frame does not bury the rest.
void logInfo(std::string_view text);
void logError(std::string_view text);

// Tests and the developer menu may listen; null ends that.
using LogListener = void (*)(bool isError, std::string_view text);
void setLogListener(LogListener listener);
