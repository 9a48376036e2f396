// Checks that the game's fonts can display every phrase in every language.

#include <algorithm>
#include <gtest/gtest.h>
#include <set>

#include "Kiv/SVG/text/BidiText.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/SVGText.h"
#include "content/ContentFiles.h"
#include "engine/files/Codecs.h"
#include "engine/files/Resources.h"

namespace {

// Gathers the character codes of a font and expects all its layers to have the same ones. The
// first layer has nothing to be compared with.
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

// Returns the characters as BidiText arranges them, so the tests examine the output of the game's
// own text code and not the raw phrase.
std::u16string joined(const std::string& text) {
  BidiText words;
  words.SetText(text);
  return words.GetCharacters();
}

TEST(Phrases, FontsContainEveryCharacter) {
  const auto dictionary = readDataXml("Database/Localization.xml");
  std::set<char32_t> used;
  for (auto phrase : dictionary.document_element().children())
    for (auto language : phrase.children())
      for (char32_t letter : joined(language.text().get())) used.insert(letter);
  // Guards against a dictionary that was read only in part or not at all.
  EXPECT_GT(used.size(), 200u);
  for (char32_t blank : {U' ', U'\u00a0'}) used.erase(blank);
  for (auto& font : {"QXHeader", "QXBody", "Debug"}) {
    const auto letters = lettersOf(font);
    for (char32_t letter : used)
      EXPECT_TRUE(letters.count(letter)) << font << " lacks U+" << std::hex << uint32_t(letter);
    // The name that the player types for the camp is written in capitals.
    for (char32_t letter : letters)
      for (char32_t capital : toUtf16(toUpperCase(toUtf8(std::u16string(1, char16_t(letter))))))
        EXPECT_TRUE(letters.count(capital)) << font << " lacks the capital of U+" << std::hex << uint32_t(letter);
  }
}

// Every character of a line must lie within the box, in the reading direction of its script.
TEST(Phrases, WrapWithinTheirBox) {
  // Glyphs may extend past the box by half the font size, so with these values their edges must
  // lie between -20 and 420.
  constexpr float kWidth = 400, kSize = 40, kOverhang = kSize / 2;
  Resources::SetFolder(dataPath(""));
  FontManager fonts;
  SVGText text;
  text.SetSVGSourceFormat(eUIT);
  text.SetFont("QXBody");
  text.SetFontSize(kSize);
  text.SetTextBox(SVGTextBox_Wrap, Vector2(0), {kWidth, 0});
  // Recognises only presentation forms, which start at U+FE80 for letters. It therefore has to be
  // given joined text.
  const auto isArabic = [](char16_t c) { return c >= 0xFE80; };
  std::set<std::string> languages;
  const auto dictionary = readDataXml("Database/Localization.xml");
  for (auto phrase : dictionary.document_element().children()) {
    for (auto language : phrase.children()) {
      SCOPED_TRACE(language.text().get());
      languages.insert(language.name());
      text.SetText(language.text().get());
      std::u16string letters = joined(text.GetText());
      // Blanks are removed because the quads are matched by index with the remaining characters.
      std::erase_if(letters, [](char16_t c) { return c == u' ' || c == u'\u00a0'; });
      const bool hasArabic = std::ranges::any_of(letters, isArabic);
      const auto& quads = text.GetQuads();
      // Must hold before the loop, which reads one quad for each character from the first half of
      // the list.
      ASSERT_EQ(quads.size(), letters.size() * 2);
      for (size_t i = 0; i < letters.size(); i++) {
        ASSERT_TRUE(quads[i].m_TopLeft.x > -kOverhang && quads[i].m_BotRight.x < kWidth + kOverhang);
        if (i == 0) continue;
        const Vector2 step = quads[i].m_TopLeft - quads[i - 1].m_TopLeft;
        // Adds the movement of both edges, which is twice that of the centre. From 10–30 to 32–44
        // it is 22 + 14 = 36. This way a wide glyph next to a narrow one does not hide the
        // direction.
        const float across = step.x + quads[i].m_BotRight.x - quads[i - 1].m_BotRight.x;
        ASSERT_GE(step.y, 0) << "a later character is never on a higher line";
        // On a new line the horizontal step says nothing about the reading direction.
        if (step.y > 0) continue;
        // Without Arabic, each character must be to the right of the one before. In a phrase with
        // Arabic, only two neighbouring Arabic letters are checked, and they must run to the left;
        // numbers and Latin words between them may run either way.
        ASSERT_TRUE(hasArabic ? !isArabic(letters[i]) || !isArabic(letters[i - 1]) || across < 0 : across > 0) << i;
      }
    }
  }
  EXPECT_EQ(languages.size(), 9u);
}

}  // namespace
