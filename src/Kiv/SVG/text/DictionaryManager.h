#pragma once
#include <initializer_list>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "core/framework/OrderedMap.h"

namespace pugi {
class xml_node;
}

// A localisation dictionary: phrases by tag, in several languages. A phrase that the current language lacks is taken
// from the default language.
class DictionaryResource {
 public:
  // The phrases of one tag, by language name.
  class DictionaryStringEntry {
   public:
    const std::string* GetPhrase(std::string_view language, std::string_view defaultLanguage) const;
    void AddPhrase(std::string_view language, std::string phrase);
    void SetPhrase(const std::string& phrase, std::string_view language, std::string_view defaultLanguage);
    bool Has(std::string_view language) const { return Find(language); }
    bool Contains(std::string_view phrase) const;  // in any language

   private:
    const std::string* LongestPhrase() const;  // for testing layouts with the longest text
    const std::string* Find(std::string_view language) const;
    std::vector<std::pair<std::string, std::string>> m_LocalisedPhrase;  // too few entries for a map to be faster
  };

  bool Load(const std::string& path);  // false when the file is missing
  bool LoadFromData(std::string_view xml);
  void UnLoad() { m_EntryMap.Clear(); }
  bool DictionaryValid() const { return !m_EntryMap.IsEmpty(); }

  const std::string* GetPhrase(std::string_view tag) const;              // null for an unknown tag
  bool IsPhraseOf(std::string_view tag, std::string_view phrase) const;  // in any language
  void SetPhrase(std::string_view tag, const std::string& phrase);
  void SetLanguage(std::string language) { m_CurrentLanguage = std::move(language); }
  const std::string& GetLanguage() const { return m_CurrentLanguage; }

 private:
  void Parse(const pugi::xml_node& root);
  std::string m_DefaultLanguage = "english", m_CurrentLanguage = "english";
  OrderedMap<DictionaryStringEntry> m_EntryMap;
};

// The loaded dictionaries. The game takes its phrases from the first one.
class DictionaryManager {
 public:
  DictionaryManager();
  ~DictionaryManager();
  static DictionaryManager* Instance() { return m_this; }  // null before the menus start

  // Returns another dictionary when this one cannot be loaded, and null when there is none at all.
  DictionaryResource* LoadDictionary(const std::string& name);
  DictionaryResource* ReLoadDictionaryFromData(std::string_view xml, const std::string& name);
  DictionaryResource* GetDictionary();
  static const std::string* GetPhraseFromDefultDictionary(std::string_view tag);

 private:
  OrderedMap<std::unique_ptr<DictionaryResource>> m_Dictionaries;
  static inline DictionaryManager* m_this = nullptr;
};

// The phrase of a tag in the player's language. A missing phrase is logged as an error and returned as "".
std::string phrase(std::string_view tag);
// Returns `otherwise` for a tag without a phrase.
std::string phrase(std::string_view tag, std::string_view otherwise);
// Whether the text is the phrase of a tag in any of the languages.
bool isPhraseOf(std::string_view tag, std::string_view text);
// Replaces the placeholders {0}, {1} ... with values.
std::string fillIn(std::string text, std::initializer_list<std::string_view> values);
// The phrase of a tag with its placeholders filled; "" when there is no such phrase.
std::string phraseWith(std::string_view tag, std::initializer_list<std::string_view> values);
