#include <filesystem>
#include <iostream>
#include <sstream>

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

std::string escaped(const std::string& text) {
  std::string out;
  for (char c : text) switch (c) {
      case '&':
        out += "&amp;";
        break;
      case '<':
        out += "&lt;";
        break;
      case '"':
        out += "&quot;";
        break;
      case '\n':
        out += "\\n";
        break;  // the game converts it back
      default:
        out += c;
    }
  return out;
}

void writeDictionary(const Phrases& phrases, const std::string& path) {
  std::ostringstream out;
  out << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<Dictionary>\n";
  for (auto& phrase : phrases.GetAll("english")) {
    out << "<Phrase tag=\"" << escaped(phrase.tag) << "\">";
    for (auto& [language, column] : kColumns)
      out << '<' << column << '>' << escaped(*phrases.Find(phrase.tag, language)) << "</" << column << '>';
    out << "</Phrase>\n";
  }
  out << "</Dictionary>\n";
  writeCompiled(path, out.str());
}

// Writes the words that names must not contain. They also match within longer words, so none may be part of a harmless
// word.
void writeRudeWords(const std::string& source, const std::string& path) {
  std::ostringstream out;
  out << "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n<Dictionary>\n";
  for (auto& line : readSourceFile(source)) {
    std::vector<std::string> words = line.arguments;
    words.insert(words.begin(), line.word);
    for (auto& word : words) {
      for (char c : word)
        if (c < 'a' || c > 'z')
          throw SourceError(line, "\"" + word + "\" should have only the letters a to z, in lower case");
      out << "<Phrase word=\"" << word << "\"/>\n";
    }
  }
  out << "</Dictionary>\n";
  writeCompiled(path, out.str());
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
