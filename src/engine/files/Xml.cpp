/*
 * Parses XML into a pugixml document and reads text and numbers from it. The depth limit in
 * readXml also bounds the recursion of innerText on documents parsed here.
 */
#include "engine/files/Xml.h"

#include <algorithm>

#include "engine/base/Numbers.h"

constexpr int kMaxXmlDepth = 200;

// Walks the tree without recursion, as its depth is not yet known to be acceptable. Top-level
// nodes have depth 0, so a node at depth 200 passes and one at 201 fails.
static bool isTooDeep(const pugi::xml_document& document) {
  int depth = 0;
  for (pugi::xml_node node = document.first_child(); node;) {
    if (depth > kMaxXmlDepth) return true;
    if (node.first_child()) {
      node = node.first_child();
      depth++;
      continue;
    }
    // Climbs to the nearest node with a next sibling. After the last node this passes the document
    // itself and ends at a null node, which stops the outer loop.
    while (node && !node.next_sibling()) {
      node = node.parent();
      depth--;
    }
    if (node) node = node.next_sibling();
  }
  return false;
}

bool readXml(std::string_view text, pugi::xml_document& document, std::string* error) {
  const auto result = document.load_buffer(text.data(), text.size(), pugi::parse_default | pugi::parse_comments);
  std::string wrong;
  if (!result) {
    const auto position = text.begin() + std::min<ptrdiff_t>(result.offset, ptrdiff_t(text.size()));
    wrong = "line " + std::to_string(1 + std::count(text.begin(), position, '\n')) + ": " + result.description();
  } else if (isTooDeep(document)) {
    wrong = "nested too deeply";
  }
  // A failed parse can leave a partial tree, which callers must not see.
  if (!wrong.empty()) document.reset();
  if (error) *error = wrong;
  return wrong.empty();
}

std::string innerText(const pugi::xml_node& node) {
  if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) return node.value();
  std::string text;
  for (const pugi::xml_node& child : node.children()) text += innerText(child);
  return text;
}

float xmlFloat(const pugi::xml_node& node, const char* name, float otherwise) {
  // A missing attribute has the value "" in pugixml, so it takes the same path as an invalid
  // number and leaves `otherwise` unchanged.
  readNumber(node.attribute(name).value(), otherwise);
  return otherwise;
}

int xmlInt(const pugi::xml_node& node, const char* name, int otherwise) {
  readNumber(node.attribute(name).value(), otherwise);
  return otherwise;
}
