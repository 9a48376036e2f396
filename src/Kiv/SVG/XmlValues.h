#pragma once
#include <optional>
#include <pugixml.hpp>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

// Values as scene files write them. What is missing or no number is absent.
std::optional<float> numberOf(const pugi::xml_node& node, const char* name);
// Two numbers that count only together.
std::optional<Vector2> pairOf(const pugi::xml_node& node, const char* xName, const char* yName);

// Whether a value begins with one of these characters, as yes and no are told: "tTyY". An absent one does not.
bool beginsWithOneOf(const char* characters, const pugi::xml_node& node, const char* name);

// The words between single separators; two separators in a row have an empty word between them.
std::vector<std::string_view> splitAt(std::string_view separators, std::string_view text);
// Whatever their letters' case.
bool isSameWord(std::string_view a, std::string_view b);
