#pragma once
#include <string>
#include <vector>

#include "Screen.h"

class Phrases;

namespace screens {

class TextMeasurer;

// Problems in screens that compile. Each warning is one line of the form "file:line: problem".
using Warnings = std::vector<std::string>;

// Reports texts that do not fit their box in some language, with the worst case of each.
void checkTexts(const Screen& screen, const Phrases& phrases, const TextMeasurer& measurer, Warnings& out);

// Reports buttons that are too small for a thumb or overlap each other.
void checkTouch(const Screen& screen, Warnings& out);

// Reports recycling lists whose rows cannot fill their window while one row is moved to the other end.
void checkLists(const Screen& screen, Warnings& out);

// Binds every sequence to its entities as the game does, and reports wrong matches.
void checkBindings(const Screen& screen, Warnings& out);

// Reports names that the game looks up (required.txt) and that no entity or sequence has.
void checkNames(const std::vector<Screen>& screens, const std::string& requiredFile, Warnings& out);

}  // namespace screens
