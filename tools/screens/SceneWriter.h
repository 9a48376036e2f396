#pragma once
#include <string>
#include <vector>

#include "Screen.h"

namespace screens {

// Returns the binary scene file (see Aeb.h) of a screen.
std::string writeScene(const Screen& screen);

// Returns the names of the animated entities, in the order in which the game searches them in the scene.
std::vector<std::string> bindingsOf(const Screen& screen);

}  // namespace screens
