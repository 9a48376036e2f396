#pragma once
#include <string>
#include <vector>

struct SourceLine;

// A misspelt key would silently do nothing. This throws a Mistake that names it, and the keys that the line may have.
void allowOnly(const SourceLine& line, const std::vector<std::string>& allowed);
