#include "core/framework/data/XMLHelper.h"

#include <cstring>

#include "engine/files/Xml.h"

// The first element from this node on, with this name if one is given.
static pugi::xml_node elementFrom(pugi::xml_node node, const char* name = nullptr) {
  while (node && (node.type() != pugi::node_element || (name && std::strcmp(node.name(), name) != 0)))
    node = node.next_sibling();
  return node;
}

pugi::xml_node XMLHelper::FirstChildElement(const pugi::xml_node& root) { return elementFrom(root.first_child()); }
pugi::xml_node XMLHelper::NextSiblingElement(const pugi::xml_node& root) { return elementFrom(root.next_sibling()); }

pugi::xml_node XMLHelper::FindChildElement(const pugi::xml_node& root, const char* child) {
  return elementFrom(root.first_child(), child);
}

pugi::xml_node XMLHelper::FindNextSiblingElement(const pugi::xml_node& root, const char* name) {
  return elementFrom(root.next_sibling(), name);
}

std::optional<std::string> XMLHelper::GetInnerText(const pugi::xml_node& root) {
  constexpr const char* kBreaks = "\n\r\t";
  std::string text = innerText(root);
  if (text.empty()) return std::nullopt;
  text.erase(text.find_last_not_of(kBreaks) + 1);
  text.erase(0, text.find_first_not_of(kBreaks));
  return text;
}
