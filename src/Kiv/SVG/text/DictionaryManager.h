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

// One localisation dictionary: phrases by tag, in several languages. Where the player's language has no phrase, the
// default language answers.
class DictionaryResource {
 public:
  // The phrases of one tag by the name of their language.
  class DictionaryStringEntry {
   public:
    const std::string* GetPhrase(std::string_view language, std::string_view defaultLanguage) const;
    void AddPhrase(std::string_view language, std::string phrase);
    void SetPhrase(const std::string& phrase, std::string_view language, std::string_view defaultLanguage);
    bool Has(std::string_view language) const { return Find(language); }

   private:
    const std::string* LongestPhrase() const;  // for layouts that must hold every language
    const std::string* Find(std::string_view language) const;
    std::vector<std::pair<std::string, std::string>> m_LocalisedPhrase;  // too few entries for a map to be faster
  };

  bool Load(const std::string& path);  // false when there is no such text
  bool LoadFromData(std::string_view xml);
  void UnLoad() { m_EntryMap.Clear(); }
  bool DictionaryValid() const { return !m_EntryMap.IsEmpty(); }

  const std::string* GetPhrase(std::string_view tag) const;  // null for a tag that is not there
  void SetPhrase(std::string_view tag, const std::string& phrase);
  void SetLanguage(std::string language) { m_CurrentLanguage = std::move(language); }
  const std::string& GetLanguage() const { return m_CurrentLanguage; }

 private:
  void Parse(const pugi::xml_node& root);
  std::string m_DefaultLanguage = "english", m_CurrentLanguage = "english";
  OrderedMap<DictionaryStringEntry> m_EntryMap;
};

// The loaded dictionaries. The first one is what the whole game reads.
class DictionaryManager {
 public:
  DictionaryManager();
  ~DictionaryManager();
  static DictionaryManager* Instance() { return m_this; }  // null before the menus start

  // Null when neither this dictionary nor any other is there.
  DictionaryResource* LoadDictionary(const std::string& name);
  DictionaryResource* ReLoadDictionaryFromData(std::string_view xml, const std::string& name);
  DictionaryResource* GetDictionary();
  static const std::string* GetPhraseFromDefultDictionary(std::string_view tag);

 private:
  OrderedMap<std::unique_ptr<DictionaryResource>> m_Dictionaries;
  static inline DictionaryManager* m_this = nullptr;
};

// The phrase of a tag in the player's language. A missing one is reported and reads as "".
std::string phrase(std::string_view tag);
// The same for a tag that need not exist.
std::string phrase(std::string_view tag, std::string_view otherwise);
// Replaces the placeholders {0}, {1} ... with values.
std::string fillIn(std::string text, std::initializer_list<std::string_view> values);
// The phrase of a tag with its placeholders filled; "" when there is no such phrase.
std::string phraseWith(std::string_view tag, std::initializer_list<std::string_view> values);
