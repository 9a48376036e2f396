/*
 * Turns the text of XML attributes into numbers, pairs and words. Most readers go through textOf
 * and numberIn, so a missing attribute behaves like an empty one, and failure shows as an empty
 * optional or a fallback value.
 */
#include "Kiv/SVG/formats/XmlValues.h"

#include <algorithm>
#include <cctype>
#include <cstring>

#include "core/framework/config/EngineConfig.h"
#include "engine/base/Numbers.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

bool loadXmlAsset(const std::string& path, pugi::xml_document& document) {
  // The root is put directly before the path, with no separator added here.
  const auto text = Resources::LoadText(Kiv::EngineConfig::ASSET_MANAGER_ROOT + path);
  return text && readXml(*text, document);
}

std::optional<float> numberIn(std::string_view text) {
  std::string digits(text);
  // Commas are dropped, not treated as separators: "1,250" gives 1250, but "10,20" would give
  // 1020. Lists must therefore be split before their parts get here.
  std::erase(digits, ',');
  float value = 0;
  if (!readNumber(digits, value)) return std::nullopt;
  return value;
}

std::optional<float> numberOf(const pugi::xml_node& node, const char* name) { return numberIn(textOf(node, name)); }

float numberOrZero(const pugi::xml_node& node, const char* name, float whenMissing) {
  // The fallback is only for an empty value. Text that is present but not a number gives 0 even
  // when another fallback was passed.
  return textOf(node, name).empty() ? whenMissing : numberOf(node, name).value_or(0);
}

std::optional<Vector2> pairOf(const pugi::xml_node& node, const char* xName, const char* yName) {
  const auto x = numberOf(node, xName), y = numberOf(node, yName);
  if (!x || !y) return std::nullopt;
  return Vector2(*x, *y);
}

bool beginsWithOneOf(const char* characters, const pugi::xml_node& node, const char* name) {
  const char first = *node.attribute(name).value();
  // The test of first is needed because strchr also finds the terminating zero, which would make a
  // missing value match.
  return first && std::strchr(characters, first);
}

std::vector<std::string_view> splitAt(std::string_view separators, std::string_view text) {
  std::vector<std::string_view> words;
  for (size_t end; (end = text.find_first_of(separators)) != text.npos; text.remove_prefix(end + 1))
    words.push_back(text.substr(0, end));
  // The rest is added even when it is empty, so the result has at least one part: "a;" gives "a"
  // and "". The parts are views into the text and must not outlive it.
  words.push_back(text);
  return words;
}

bool isSameWord(std::string_view a, std::string_view b) {
  // The form with both ends also compares the lengths, so a mere prefix does not match. The casts
  // are needed because tolower is undefined for negative characters.
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](char x, char y) {
    return std::tolower(static_cast<unsigned char>(x)) == std::tolower(static_cast<unsigned char>(y));
  });
}
