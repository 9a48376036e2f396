/*
 * Loads localised phrases from XML and looks them up by tag. A dictionary is parsed into one entry
 * per tag, and a lookup passes the current and the default language to that entry, which picks the
 * text. The manager owns the dictionaries and registers itself as the static instance, through
 * which the free functions at the end reach the first dictionary. They also work while no manager
 * exists, and then find no phrase.
 */
#include "Kiv/SVG/text/DictionaryManager.h"

#include <algorithm>

#include "core/framework/debug/Debug.h"
#include "engine/files/Codecs.h"
#include "engine/files/Resources.h"
#include "engine/files/Xml.h"

// ---- one entry ----

const std::string* DictionaryResource::DictionaryStringEntry::GetPhrase(std::string_view language,
                                                                        std::string_view defaultLanguage) const {
  if (language == "debug") return LongestPhrase();
  const std::string* found = Find(language);
  return found ? found : Find(defaultLanguage);
}

const std::string* DictionaryResource::DictionaryStringEntry::Find(std::string_view language) const {
  for (const auto& [name, phrase] : m_LocalisedPhrase)
    if (name == language) return &phrase;
  return nullptr;
}

bool DictionaryResource::DictionaryStringEntry::Contains(std::string_view phrase) const {
  return std::ranges::any_of(m_LocalisedPhrase, [&](const auto& entry) { return entry.second == phrase; });
}

// Replaces the phrase when the language is already known, so an entry holds each language once.
void DictionaryResource::DictionaryStringEntry::AddPhrase(std::string_view language, std::string phrase) {
  for (auto& [name, known] : m_LocalisedPhrase)
    if (name == language) return known.swap(phrase);
  m_LocalisedPhrase.emplace_back(language, std::move(phrase));
}

const std::string* DictionaryResource::DictionaryStringEntry::LongestPhrase() const {
  static const std::string none;
  const std::string* longest = &none;
  // Lengths are compared in UTF-16 units, because UTF-8 bytes would make accented or non-Latin
  // text seem longer than it is. The first of equally long phrases wins, and an entry without
  // phrases yields the empty string, not null.
  for (const auto& [language, phrase] : m_LocalisedPhrase)
    if (toUtf16(phrase).size() > toUtf16(*longest).size()) longest = &phrase;
  return longest;
}

void DictionaryResource::DictionaryStringEntry::SetPhrase(const std::string& phrase, std::string_view language,
                                                          std::string_view defaultLanguage) {
  // Writing the default language too makes the new phrase appear for languages that have none of
  // their own.
  AddPhrase(defaultLanguage, phrase);
  AddPhrase(language, phrase);
}

// ---- one dictionary ----

bool DictionaryResource::Load(const std::string& path) {
  const auto text = Resources::LoadText(path.substr(0, path.rfind(".xml")));
  return text && LoadFromData(*text);
}

bool DictionaryResource::LoadFromData(std::string_view xml) {
  pugi::xml_document document;
  std::string error;
  // Cleared before reading, so unreadable text leaves the dictionary empty rather than with its
  // old phrases.
  m_EntryMap.Clear();
  if (!readXml(xml, document, &error)) return false;
  Parse(document.document_element());
  return true;
}

static std::string readPhrase(const pugi::xml_node& node) {
  std::string text = innerText(node);
  // Trims line breaks and tabs but keeps outer spaces. Text made only of the trimmed characters
  // becomes "", whereas "[empty]" becomes a single space, which Parse counts as a real phrase. A
  // backslash followed by n then turns into a line feed.
  const size_t first = text.find_first_not_of("\n\r\t");
  if (first == std::string::npos) return "";
  text = text.substr(first, text.find_last_not_of("\n\r\t") - first + 1);
  if (text == "[empty]") return " ";
  for (size_t at = 0; (at = text.find("\\n", at)) != std::string::npos; at++) text.replace(at, 2, "\n");
  return text;
}

void DictionaryResource::Parse(const pugi::xml_node& root) {
  for (const pugi::xml_node& element : root.children("Phrase")) {
    const std::string tag = element.attribute("tag").value();
    // An element without a tag ends the parsing, so no phrases after it are read.
    if (tag.empty()) return;
    // A dot is accepted only as the last character: "menu." is kept and "menu.play" is skipped.
    if (const size_t dot = tag.find('.'); dot != std::string::npos && dot + 1 != tag.size()) continue;

    bool isCurrentServed = false;
    std::string lastDefault;
    for (const pugi::xml_node& child : element.children()) {
      if (child.type() != pugi::node_element) continue;
      const std::string_view language = child.name();
      std::string text = readPhrase(child);
      isCurrentServed |= language == m_CurrentLanguage && !text.empty();
      if (language == m_DefaultLanguage) lastDefault = text;
      DictionaryStringEntry& entry = m_EntryMap[tag];
      // The first phrase of a language stays when a tag is repeated. "debug" is not stored,
      // because GetPhrase answers that language with the longest phrase.
      if (language != "debug" && !entry.Has(language)) entry.AddPhrase(language, std::move(text));
    }
    // An element without text in the current language puts its own default text in place of an
    // earlier one. With french current, english "Play" followed by english "Start" under the same
    // tag ends as "Start"; with english current it stays "Play".
    if (!isCurrentServed && !lastDefault.empty()) m_EntryMap[tag].AddPhrase(m_DefaultLanguage, lastDefault);
  }
}

const std::string* DictionaryResource::GetPhrase(std::string_view tag) const {
  const DictionaryStringEntry* entry = m_EntryMap.Find(tag);
  return entry ? entry->GetPhrase(m_CurrentLanguage, m_DefaultLanguage) : nullptr;
}

bool DictionaryResource::IsPhraseOf(std::string_view tag, std::string_view phrase) const {
  const DictionaryStringEntry* entry = m_EntryMap.Find(tag);
  return entry && entry->Contains(phrase);
}

void DictionaryResource::SetPhrase(std::string_view tag, const std::string& phrase) {
  if (DictionaryStringEntry* entry = m_EntryMap.Find(tag))
    entry->SetPhrase(phrase, m_CurrentLanguage, m_DefaultLanguage);
}

// ---- all dictionaries ----

DictionaryManager::DictionaryManager() { m_this = this; }
DictionaryManager::~DictionaryManager() {
  // A newer manager may have registered itself since, and its registration must survive.
  if (m_this == this) m_this = nullptr;
}

DictionaryResource* DictionaryManager::LoadDictionary(const std::string& name) {
  if (!m_Dictionaries.Has(name)) {
    auto dictionary = std::make_unique<DictionaryResource>();
    // Only a successful load is kept, so a later call tries a failed file again. Meanwhile the
    // caller gets the first dictionary.
    if (dictionary->Load("Database/" + name)) m_Dictionaries[name] = std::move(dictionary);
  }
  const auto* found = m_Dictionaries.Find(name);
  return found ? found->get() : GetDictionary();
}

DictionaryResource* DictionaryManager::ReLoadDictionaryFromData(std::string_view xml, const std::string& name) {
  const auto* known = m_Dictionaries.Find(name);
  DictionaryResource fresh;
  // Parse consults the current language, so it has to be set before the data is read.
  if (known) fresh.SetLanguage((*known)->GetLanguage());
  // An unreadable dictionary must not replace the loaded one.
  if (!fresh.LoadFromData(xml) || !fresh.DictionaryValid()) return LoadDictionary(name);
  auto& dictionary = m_Dictionaries[name];
  if (!dictionary) dictionary = std::make_unique<DictionaryResource>();
  *dictionary = std::move(fresh);  // keeps its address, because texts point at it
  return dictionary.get();
}

DictionaryResource* DictionaryManager::GetDictionary() {
  return m_Dictionaries.IsEmpty() ? nullptr : m_Dictionaries.At(0).second.get();
}

const std::string* DictionaryManager::GetPhraseFromDefultDictionary(std::string_view tag) {
  DictionaryResource* dictionary = m_this ? m_this->GetDictionary() : nullptr;
  return dictionary ? dictionary->GetPhrase(tag) : nullptr;
}

// ---- shorthands ----

std::string phrase(std::string_view tag, std::string_view otherwise) {
  const std::string* found = DictionaryManager::GetPhraseFromDefultDictionary(tag);
  return found ? *found : std::string(otherwise);
}

std::string phrase(std::string_view tag) {
  const std::string* found = DictionaryManager::GetPhraseFromDefultDictionary(tag);
  // An empty tag, or a call without a manager, is accepted silently; any other missing phrase
  // trips the assertion.
  Kiv::Debug::Assert(found || tag.empty() || !DictionaryManager::Instance(), "There is no phrase ", tag);
  return found ? *found : std::string();
}

bool isPhraseOf(std::string_view tag, std::string_view text) {
  DictionaryManager* dictionaries = DictionaryManager::Instance();
  const DictionaryResource* dictionary = dictionaries ? dictionaries->GetDictionary() : nullptr;
  return dictionary && dictionary->IsPhraseOf(tag, text);
}

std::string fillIn(std::string text, std::initializer_list<std::string_view> values) {
  std::string filled;
  for (size_t at = 0; at < text.size();) {
    // A placeholder is one digit in braces with a value at that index, so "{0}/{1}" with 3 and 10
    // gives "3/10", and "{5}" with two values stays as it is. Values go straight to the output and
    // are not scanned for placeholders themselves.
    const bool isPlaceholder = text[at] == '{' && at + 2 < text.size() && text[at + 2] == '}' && text[at + 1] >= '0' &&
                               size_t(text[at + 1] - '0') < values.size();
    if (isPlaceholder)
      filled += values.begin()[text[at + 1] - '0'], at += 3;
    else
      filled += text[at++];
  }
  return filled;
}

std::string phraseWith(std::string_view tag, std::initializer_list<std::string_view> values) {
  return fillIn(phrase(tag), values);
}
