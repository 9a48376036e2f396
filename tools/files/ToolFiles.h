#pragma once
#include <string>
#include <string_view>

#include "engine/files/Json.h"

namespace pugi {
class xml_document;
}

// Files that the tools read and write. All functions throw SourceError.

// Reads a whole file.
std::string readSource(const std::string& path);
// Reads a JSON file, which must contain one object.
Json readJsonObject(const std::string& path);
// Writes a compiled file, and creates its folder if it is missing.
void writeCompiled(const std::string& path, std::string_view content);
void writeCompiled(const std::string& path, const pugi::xml_document& document);
