#pragma once
#include <map>
#include <string>
#include <vector>

// The game's texts by tag and language. content/words/phrases.csv has the tags, the English texts and notes for
// translators; each other file has the tags and texts of the language that it is named after.
class Phrases {
 public:
  struct Phrase {
    std::string tag, text;
    int line = 0;
  };

  // Throws SourceError for a missing file, a wrong header, an open quote or a duplicate tag.
  void Read(const std::string& folder);

  const std::vector<std::string>& GetLanguages() const { return m_languages; }  // English first
  const std::vector<Phrase>& GetAll(const std::string& language) const;         // in the order of the file
  static std::string FileOf(const std::string& folder, const std::string& language);

  // Returns the English phrase when the translation is missing, and null for an unknown tag.
  const std::string* Find(const std::string& tag, const std::string& language) const;
  // Returns all tags that match a pattern, which may contain one * as a wildcard.
  std::vector<std::string> Matching(const std::string& pattern) const;

 private:
  struct Language {
    std::vector<Phrase> phrases;
    std::map<std::string, size_t> index;
  };
  Language ReadFile(const std::string& path, const std::vector<std::string>& header) const;

  std::vector<std::string> m_languages;
  std::map<std::string, Language> m_words;
};
