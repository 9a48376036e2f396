#pragma once
#include <initializer_list>
#include <string_view>

// Automatic popups wait until the player is idle: one of these pages is at rest, with no popup and with the build menu
// closed.
//
// Returns what is blocking, or "" for nothing. Without an interface nothing blocks.
const char* whatDisturbs(std::initializer_list<std::string_view> pages);
