#pragma once
#include <map>
#include <string>
#include <vector>

// The texts of the game by tag and language, as they stand in content/words: phrases.csv holds tag, English and a note
// for translators, each other file tag and text of the language it is named after.
class Phrases {
 public:
  struct Phrase {
    std::string tag, text;
    int line = 0;
  };

  // Throws SourceError for a missing file, a wrong header, an open quote, a tag that stands twice.
  void Read(const std::string& folder);

  const std::vector<std::string>& GetLanguages() const { return m_languages; }  // English first
  const std::vector<Phrase>& GetAll(const std::string& language) const;         // in the order of the file
  static std::string FileOf(const std::string& folder, const std::string& language);

  // The phrase, in English where a translation lacks; null for an unknown tag.
  const std::string* Find(const std::string& tag, const std::string& language) const;
  // All tags that fit a pattern, in which one * stands for anything.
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
