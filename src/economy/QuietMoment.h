#pragma once
#include <initializer_list>
#include <string_view>

// What the game has to tell by itself waits until the player is doing nothing else: one of these pages stands still,
// without a popup and with the build menu closed.
//
// Answers what is in the way, "" for nothing. Without an interface nothing ever is.
const char* whatDisturbs(std::initializer_list<std::string_view> pages);
