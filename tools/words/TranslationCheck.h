#pragma once
#include <string>
#include <vector>

class Phrases;

// Returns the errors of all translations as lines of the form "file:line: problem": missing or reordered texts, wrong
// placeholders, texts that are too long, and characters of other scripts.
std::vector<std::string> checkTranslations(const Phrases& phrases, const std::string& folder);
