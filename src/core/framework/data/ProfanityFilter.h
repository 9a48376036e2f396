#pragma once
#include <string>
#include <string_view>
#include <vector>

namespace pugi {
class xml_node;
}

namespace Kiv {

// Finds offensive words in names, even when they are spelled with spaces, dashes or digits in place of letters.
class ProfanityFilter {
 public:
  static ProfanityFilter& Instance();

  // Adds the words of a built-in list, <Dictionary><Phrase word="..."/></Dictionary>, which must be in lower case.
  // Returns false when the list is missing or damaged.
  bool Load(const std::string& fileName);
  void ParseXML(const pugi::xml_node& root);

  bool ContainsBadWord(std::string_view Words) const;

 private:
  bool ContainsAnyWord(std::string_view text) const;
  std::vector<std::string> m_Dictionary;
};

}  // namespace Kiv
