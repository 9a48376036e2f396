#include "TranslationCheck.h"

#include <algorithm>
#include <set>

#include "Phrases.h"
#include "engine/files/Codecs.h"

namespace {

enum Script { eNone, eLatin, eCyrillic, eArabic, eUnknown };

// Returns the script of a character. Digits and punctuation belong to no script.
Script scriptOf(char16_t c) {
  static const std::u16string punctuation =
      u" !\"%'()+,-./:;?{}&#@*=<>_\u00a0\u00a1\u00ab\u00bb\u00bf\u2013\u2014\u2018"
      u"\u2019\u201a\u201c\u201d\u201e\u2026\u2039\u203a\u060c\u061b\u061f\u066a\u00b7";
  if (punctuation.find(c) != punctuation.npos || (c >= u'0' && c <= u'9')) return eNone;
  if ((c >= u'A' && c <= u'Z') || (c >= u'a' && c <= u'z') || (c >= 0xC0 && c < 0x250)) return eLatin;
  if (c >= 0x400 && c < 0x500) return eCyrillic;
  if (c >= 0x620 && c < 0x6FF) return eArabic;  // base letters only, because the game joins them
  return eUnknown;
}

// Returns the placeholders {0}, {1} ... of a text, sorted. Any other brace is returned by itself.
std::vector<std::string> placeholdersOf(const std::string& text) {
  std::vector<std::string> found;
  for (size_t i = 0; i < text.size(); i++) {
    if (text[i] == '}') found.push_back("}");
    if (text[i] != '{') continue;
    const bool isPlaceholder = i + 2 < text.size() && text[i + 1] >= '0' && text[i + 1] <= '9' && text[i + 2] == '}';
    found.push_back(isPlaceholder ? text.substr(i, 3) : "{");
    if (isPlaceholder) i += 2;
  }
  std::sort(found.begin(), found.end());
  return found;
}

// The length of a translation for which the screens have space.
size_t maxLength(const std::u16string& english) { return english.size() <= 18 ? 22 : english.size() * 135 / 100; }

// Whether a quotation mark stands alone, so that a line could end between it and the quoted words. French writes
// « ainsi » with no-break spaces, German »so« and, in Switzerland, «so».
bool hasLooseQuote(const std::u16string& letters) {
  constexpr std::u16string_view kBefore = u" \n", kAfter = u" \n.,;:!?)";
  for (size_t i = 0; i < letters.size(); i++) {
    if (letters[i] != u'\u00ab' && letters[i] != u'\u00bb') continue;
    const bool isFirst = i == 0 || kBefore.find(letters[i - 1]) != kBefore.npos;
    const bool isLast = i + 1 == letters.size() || kAfter.find(letters[i + 1]) != kAfter.npos;
    if (isFirst && isLast) return true;
  }
  return false;
}

std::string findError(const std::string& text, const std::string& english) {
  const std::u16string letters = toUtf16(text), source = toUtf16(english);
  auto blank = [](char16_t c) { return c == u' ' || c == u'\u00a0' || c == u'\n'; };
  if (letters.empty() || blank(letters.front()) || blank(letters.back())) return "is empty or has blanks at an end";
  static constexpr std::u16string_view kNeverFirst = u":;!?";
  for (size_t i = 1; i < letters.size(); i++) {
    if (blank(letters[i]) && blank(letters[i - 1])) return "has two blanks in a row";
    if (letters[i - 1] == u' ' && kNeverFirst.find(letters[i]) != kNeverFirst.npos)
      return "needs a no-break space before a punctuation mark";
  }
  if (hasLooseQuote(letters)) return "needs no-break spaces within its quotation marks, or none";
  if (placeholdersOf(text) != placeholdersOf(english)) return "has other placeholders than \"" + english + "\"";
  if (letters.size() > maxLength(source))
    return "has " + std::to_string(letters.size()) + " letters where \"" + english + "\" has space for " +
           std::to_string(maxLength(source));
  return "";
}

void checkLanguage(const Phrases& phrases, const std::string& language, const std::string& file,
                   std::vector<std::string>& out) {
  auto& english = phrases.GetAll("english");
  auto& words = phrases.GetAll(language);
  Script languageScript = eNone;
  for (size_t i = 0; i < std::max(english.size(), words.size()); i++) {
    const std::string where = file + ":" + std::to_string(i < words.size() ? words[i].line : int(i) + 2) + ": ";
    if (i >= words.size() || i >= english.size() || words[i].tag != english[i].tag) {
      out.push_back(where + (i < english.size() ? "expected the tag \"" + english[i].tag + "\"" : "one text too many"));
      return;  // all later lines would differ too
    }
    auto& [tag, text, line] = words[i];
    const std::string error = findError(text, english[i].text);
    if (!error.empty()) out.push_back(where + "\"" + text + "\" " + error);
    if (tag.starts_with("LanguageName_")) continue;  // language names are written in their own script
    for (char16_t c : toUtf16(text)) {
      const Script script = scriptOf(c);
      if (script == eUnknown || (script > eLatin && languageScript > eLatin && script != languageScript)) {
        out.push_back(where + "\"" + text + "\" has the letter \"" + toUtf8(std::u16string(1, c)) +
                      "\", which the language does not use");
        break;
      }
      languageScript = std::max(languageScript, script);
    }
  }
}

}  // namespace

std::vector<std::string> checkTranslations(const Phrases& phrases, const std::string& folder) {
  std::vector<std::string> out;
  for (auto& phrase : phrases.GetAll("english"))
    // The dictionary would stop at such a tag or skip it.
    if (phrase.tag.empty() || phrase.tag.find('.') != std::string::npos)
      out.push_back(Phrases::FileOf(folder, "english") + ":" + std::to_string(phrase.line) +
                    ": a tag is empty or contains a full stop");
  for (auto& language : phrases.GetLanguages())
    checkLanguage(phrases, language, Phrases::FileOf(folder, language), out);
  return out;
}
