#pragma once
#include <string>
#include <vector>

struct SourceLine;

// Throws a SourceError if the line has a key outside `allowed`, so that a misspelt key is not silently ignored.
void allowOnly(const SourceLine& line, const std::vector<std::string>& allowed);
