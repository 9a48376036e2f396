#pragma once
#include <string>
#include <vector>

class Phrases;

// What a translator got wrong: missing or reordered texts, lost places for numbers, texts too long for the screens,
// letters that no font of the game has. One line for each, "file:line: what".
std::vector<std::string> checkTranslations(const Phrases& phrases, const std::string& folder);
