#pragma once
#include <optional>
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

// Loads a document from the asset folder. Returns false if it is missing or malformed.
bool loadXmlAsset(const std::string& path, pugi::xml_document& document);

// Readers for attribute values of scene files. A missing attribute is the same as an empty one.
inline std::string_view textOf(const pugi::xml_node& node, const char* name) { return node.attribute(name).value(); }
// Empty when the text is not a number. Thousands separators (commas) are skipped.
std::optional<float> numberIn(std::string_view text);
std::optional<float> numberOf(const pugi::xml_node& node, const char* name);
// Returns 0 when the attribute is not a number.
float numberOrZero(const pugi::xml_node& node, const char* name, float whenMissing = 0);
// Reads two numbers; empty unless both are valid.
std::optional<Vector2> pairOf(const pugi::xml_node& node, const char* xName, const char* yName);

// Whether a value begins with one of these characters, such as "tTyY" for true. False for a missing value.
bool beginsWithOneOf(const char* characters, const pugi::xml_node& node, const char* name);

// Splits a text at every separator character. Two separators in a row give an empty part.
std::vector<std::string_view> splitAt(std::string_view separators, std::string_view text);
// Compares while ignoring case.
bool isSameWord(std::string_view a, std::string_view b);
