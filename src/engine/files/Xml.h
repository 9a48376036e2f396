#pragma once
#include <pugixml.hpp>
#include <string>
#include <string_view>

// Helpers for reading XML with pugixml.

// Parses a document. Returns false and sets `error` if it is malformed or nested too deeply. Only XML's five built-in
// entities are expanded.
bool readXml(std::string_view text, pugi::xml_document& document, std::string* error = nullptr);

// The text of a node and all its descendants, in document order.
std::string innerText(const pugi::xml_node& node);

// An attribute as a number, independent of the locale. Returns `otherwise` if it is missing or not a valid number.
float xmlFloat(const pugi::xml_node& node, const char* name, float otherwise = 0);
int xmlInt(const pugi::xml_node& node, const char* name, int otherwise = 0);
