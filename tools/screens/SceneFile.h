#pragma once
#include <string>
#include <vector>

#include "Screen.h"

namespace screens {

// The binary scene file: a header of 128 bytes, a table of strings, the animation tables and the entity tree.
std::string writeScene(const Screen& screen);

// The names that the sequences drive, in the order in which the game looks for them in the scene.
std::vector<std::string> bindingsOf(const Screen& screen);

}  // namespace screens
