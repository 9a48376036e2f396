#pragma once
#include <initializer_list>
#include <string_view>

// Popups that appear by themselves must not interrupt the player. They wait until the current page is one of `pages`,
// no popup is shown, the build menu is closed, no page change is in progress, the player has seen the last level-up and
// the island is not behind the letterbox.
//
// Returns the condition that is not met, or "" if a popup may appear. Without an interface it always may.
const char* whatBlocksPopups(std::initializer_list<std::string_view> pages);

// Whether a story or a lesson fills the HUD. Other pages have no letterbox, although one may wait for the player there.
bool isIslandBehindLetterbox();
