/*
 * Checks names against a word list by plain substring search. Load fills m_Dictionary through
 * ParseXML, and until then nothing is found. ContainsBadWord searches up to three forms of the
 * text, each made from the one before.
 */
#include "core/framework/data/ProfanityFilter.h"

#include <algorithm>
#include <array>
#include <utility>

#include "core/framework/PlatformUtils.h"
#include "core/framework/debug/Debug.h"
#include "engine/base/Text.h"
#include "engine/files/Xml.h"

namespace Kiv {

static bool isLetterOrDigit(char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); }

// Digits that look like letters.
static char letterOf(char c) {
  // Indexed by the digit: '0' gives 'o', '3' gives 'e' and '8' gives 'b', while '9' stays as it
  // is.
  static constexpr std::string_view kLetters = "oizeasgtb";
  return c >= '0' && c <= '8' ? kLetters[size_t(c - '0')] : c;
}

ProfanityFilter& ProfanityFilter::Instance() {
  static ProfanityFilter s_filter;
  return s_filter;
}

bool ProfanityFilter::Load(const std::string& fileName) {
  const auto text = PlatformUtils::LoadResource(fileName);
  pugi::xml_document document;
  if (!text || !readXml(*text, document)) return false;
  ParseXML(document.document_element());
  return true;
}

void ProfanityFilter::ParseXML(const pugi::xml_node& root) {
  if (std::string_view(root.name()) != "Dictionary") return;
  // An empty word would be found in every text, so it is left out.
  for (const pugi::xml_node& phrase : root.children("Phrase"))
    if (const std::string word = phrase.attribute("word").value(); !word.empty()) m_Dictionary.push_back(word);
}

bool ProfanityFilter::ContainsAnyWord(std::string_view text) const {
  return std::any_of(m_Dictionary.begin(), m_Dictionary.end(),
                     [&](const std::string& word) { return text.find(word) != text.npos; });
}

bool ProfanityFilter::ContainsBadWord(std::string_view Words) const {
  std::string text = toLower(Words);
  bool isBad = ContainsAnyWord(text);

  // Joins what was split, so "d-u c k" becomes "duck". This needs the lower-case text, as capitals
  // would be erased too.
  std::erase_if(text, [](char c) { return !isLetterOrDigit(c); });
  isBad = isBad || ContainsAnyWord(text);

  // Comes last, because a listed word with a digit from 0 to 8 cannot be found once the digits are
  // replaced.
  std::transform(text.begin(), text.end(), text.begin(), letterOf);
  isBad = isBad || ContainsAnyWord(text);

  Debug::Log("ProfanityFilter: '", Words, isBad ? "' looks bad!" : "' is ok");
  return isBad;
}

}  // namespace Kiv
