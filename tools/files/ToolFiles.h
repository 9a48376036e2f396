#pragma once
#include <string>
#include <string_view>

#include "engine/files/Json.h"

// Files that the tools read and write. All functions throw SourceError.

// Reads a whole file.
std::string readSource(const std::string& path);
// Reads a JSON file, which must contain one object.
Json readJsonObject(const std::string& path);
// Writes a compiled file, and creates its folder if it is missing.
void writeCompiled(const std::string& path, std::string_view content);
