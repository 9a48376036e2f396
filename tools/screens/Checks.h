#pragma once
#include <string>
#include <vector>

#include "Screen.h"

class Phrases;

namespace screens {

class Typesetter;

// What compiles and is still wrong. Each finding is one line, "file:line: what".
using Findings = std::vector<std::string>;

// Texts that do not fit their box in some language: the longest case of each text.
void checkTexts(const Screen& screen, const Phrases& phrases, const Typesetter& type, Findings& out);

// Buttons that are too small for a thumb, or take each other's touches.
void checkTouch(const Screen& screen, Findings& out);

// Recycling lists whose rows cannot fill their window while one of them is being moved to the other end.
void checkLists(const Screen& screen, Findings& out);

// Lets every sequence find what it moves, the way the game does.
void checkMotion(const Screen& screen, Findings& out);

// Names that the game looks up, by screen: see required.txt.
void checkNames(const std::vector<Screen>& screens, const std::string& requiredFile, Findings& out);

}  // namespace screens
