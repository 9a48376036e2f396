#pragma once
#include <string_view>

// The program's own log, on the error stream. Equal lines in a row are counted instead of repeated.
void logInfo(std::string_view text);
void logError(std::string_view text);

// Tests and the developer menu may listen; null ends that.
using LogListener = void (*)(bool isError, std::string_view text);
void setLogListener(LogListener listener);
