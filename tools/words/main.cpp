#include <filesystem>
#include <iostream>
#include <pugixml.hpp>

#include "Phrases.h"
#include "ToolFiles.h"
#include "TranslationCheck.h"
#include "engine/base/SourceLines.h"

namespace {

const char* kUsage = R"(wordc WORDS OUT

Turns phrases.csv and its translations into OUT/Localization.xml, and rude.txt into OUT/ProfanityDictionary.xml.
A translation that does not match the English texts ends the run.
)";

// Each language and its element name in the dictionary. Four elements have the names of languages that they held in the
// past. They must not change, because PlayerProfile and downloaded dictionaries use the same names.
const std::pair<const char*, const char*> kColumns[] = {
    {"english", "english"}, {"french", "french"},    {"italian", "italian"},
    {"german", "german"},   {"spanish", "spanish"},  {"portuguese", "chinese"},
    {"turkish", "korean"},  {"russian", "japanese"}, {"arabic", "portuguese"}};

// A line break becomes a backslash and an n, which the game converts back.
std::string withoutLineBreaks(const std::string& text) {
  std::string line;
  for (const char c : text) c == '\n' ? line += "\\n" : line += c;
  return line;
}

void writeDictionary(const Phrases& phrases, const std::string& path) {
  pugi::xml_document document;
  pugi::xml_node dictionary = document.append_child("Dictionary");
  for (auto& phrase : phrases.GetAll("english")) {
    pugi::xml_node entry = dictionary.append_child("Phrase");
    entry.append_attribute("tag").set_value(phrase.tag.c_str());
    for (auto& [language, column] : kColumns)
      entry.append_child(column).text().set(withoutLineBreaks(*phrases.Find(phrase.tag, language)).c_str());
  }
  writeCompiled(path, document);
}

// Writes the words that names must not contain. They also match within longer words, so none may be part of a harmless
// word.
void writeRudeWords(const std::string& source, const std::string& path) {
  pugi::xml_document document;
  pugi::xml_node dictionary = document.append_child("Dictionary");
  for (auto& line : readSourceFile(source)) {
    std::vector<std::string> words = line.arguments;
    words.insert(words.begin(), line.word);
    for (auto& word : words) {
      for (char c : word)
        if (c < 'a' || c > 'z')
          throw SourceError(line, "\"" + word + "\" should have only the letters a to z, in lower case");
      dictionary.append_child("Phrase").append_attribute("word").set_value(word.c_str());
    }
  }
  writeCompiled(path, document);
}

int compile(const std::string& source, const std::string& target) {
  Phrases phrases;
  phrases.Read(source);
  for (auto& [language, column] : kColumns)
    if (!std::filesystem::exists(Phrases::FileOf(source, language)))
      throw SourceError(Phrases::FileOf(source, language), 0, "is missing");
  const auto errors = checkTranslations(phrases, source);
  for (auto& error : errors) std::cerr << error << '\n';
  if (!errors.empty()) return 1;

  writeDictionary(phrases, target + "/Localization.xml");
  writeRudeWords(source + "/rude.txt", target + "/ProfanityDictionary.xml");
  return 0;
}

}  // namespace

int main(int count, char** words) {
  if (count != 3) {
    std::cerr << kUsage;
    return 2;
  }
  try {
    return compile(words[1], words[2]);
  } catch (const std::exception& error) {
    std::cerr << error.what() << '\n';
    return 1;
  }
}
