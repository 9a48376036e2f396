#pragma once
#include <optional>
#include <pugixml.hpp>
#include <string>

// Iterates over the elements of a document, skipping text and comments. A missing element is returned as a null node.
// Names are case-sensitive.
class XMLHelper {
 public:
  static pugi::xml_node FirstChildElement(const pugi::xml_node& root);
  static pugi::xml_node NextSiblingElement(const pugi::xml_node& root);
  static pugi::xml_node FindChildElement(const pugi::xml_node& root, const char* child);
  static pugi::xml_node FindNextSiblingElement(const pugi::xml_node& root, const char* name);

  // All text inside an element, without line breaks and tabs at its ends; spaces stay. Nullopt when there is no text.
  static std::optional<std::string> GetInnerText(const pugi::xml_node& root);
};
