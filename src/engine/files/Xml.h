#pragma once
#include <pugixml.hpp>
#include <string>
#include <string_view>

// XML documents are read with pugixml. This adds what our files need on top.

// Reads a whole document; false, with a reason for the log, when it is damaged or nested too deeply. Document types and
// entities beyond the five built-in ones are not expanded.
bool readXml(std::string_view text, pugi::xml_document& document, std::string* error = nullptr);

// All text below a node, in order.
std::string innerText(const pugi::xml_node& node);

// Attribute values in the invariant form, `otherwise` when absent or no number as a whole.
float xmlFloat(const pugi::xml_node& node, const char* name, float otherwise = 0);
int xmlInt(const pugi::xml_node& node, const char* name, int otherwise = 0);
