#pragma once
#include <string>
#include <vector>

#include "Screen.h"

namespace screens {

// What may stand in the texts that the game fills, for looking at the screens without a game: an entry for each text of
// a screen, in the scene's order.
void writeSamples(const std::vector<Screen>& screens, const std::string& path);

}  // namespace screens
