#pragma once
#include <pugixml.hpp>
#include <string>
#include <string_view>
#include <vector>

namespace Kiv {

// Finds words that nobody should read in a name, also when they are spelled with blanks, dashes or digits in place of
// letters.
class ProfanityFilter {
 public:
  static ProfanityFilter& Instance();

  // Adds the words of a built-in list, <Dictionary><Phrase word="..."/></Dictionary>. Write them in lower case. False
  // when there is no such list or it is damaged.
  bool Load(const std::string& fileName);
  void ParseXML(const pugi::xml_node& root);

  bool ContainsBadWord(std::string_view Words) const;

 private:
  bool HoldsAnyWord(std::string_view text) const;
  std::vector<std::string> m_Dictionary;
};

}  // namespace Kiv
