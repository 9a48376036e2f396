// Every letter of every phrase can be drawn, joined as the text layout joins it.

#include <fribidi.h>
#include <gtest/gtest.h>
#include <set>

#include "content/ContentFiles.h"
#include "engine/files/Codecs.h"

namespace {

// Collects the character codes of a font from the sheets of its layers. Each layer is compared
// with the one before it, and the set of the last is returned. A font without layers gives an
// empty set, so the test reports every letter as lacking.
std::set<char32_t> lettersOf(const std::string& font) {
  std::set<char32_t> letters;
  const auto list = readDataXml("AssetManager/Fonts/" + font + ".xml");
  for (auto layer : list.document_element().children("FontLayer")) {
    std::set<char32_t> own;
    const auto sheet = readDataXml(std::string("AssetManager/Fonts/") + layer.attribute("file").value());
    for (auto source : sheet.document_element().children("Font"))
      for (auto letter : source.children("Char")) own.insert(char32_t(letter.attribute("C").as_int()));
    EXPECT_TRUE(letters.empty() || letters == own) << "the layers of " << font << " differ";
    letters = own;
  }
  return letters;
}

// FriBidi replaces Arabic letters with their joined forms, which are the ones a font must contain.
// The output has the length of the input, and the base direction is left for FriBidi to find from
// the text.
std::u32string joined(const std::string& text) {
  const std::u16string units = toUtf16(text);
  const std::u32string letters(units.begin(), units.end());
  std::u32string out(letters.size(), 0);
  FriBidiParType direction = FRIBIDI_PAR_ON;
  fribidi_log2vis(reinterpret_cast<const FriBidiChar*>(letters.data()), FriBidiStrIndex(letters.size()), &direction,
                  reinterpret_cast<FriBidiChar*>(out.data()), nullptr, nullptr, nullptr);
  return out;
}

TEST(Letters, EveryPhraseCanBeDrawnInBothFonts) {
  const auto dictionary = readDataXml("Database/Localization.xml");
  std::set<char32_t> used;
  for (auto phrase : dictionary.document_element().children())
    for (auto language : phrase.children())
      for (char32_t letter : joined(language.text().get())) used.insert(letter);
  // Keeps the test from passing when hardly any phrases were read.
  EXPECT_GT(used.size(), 200u);
  // Blanks need no glyph. FriBidi puts U+FEFF where a ligature has taken up a letter.
  for (char32_t blank : {U' ', U'\u00a0', U'\uFEFF'}) used.erase(blank);
  for (auto& font : {"QXHeader", "QXBody", "Debug"}) {
    const auto letters = lettersOf(font);
    for (char32_t letter : used)
      EXPECT_TRUE(letters.count(letter)) << font << " lacks U+" << std::hex << uint32_t(letter);
  }
}

}  // namespace
