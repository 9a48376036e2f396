/*
 * Number formats, phrases, line breaks, alignment, Arabic and the letter-by-letter reveal are
 * checked on a font made for counting. Its letters are 10 by 10 at font size 10, so a position
 * divided by ten is a column. Tests set the text and its box on m_text, then read the laid-out
 * quads through Rows() or Place(). Only the reveal test draws, and counts what reaches the
 * recording renderer.
 */
#include <algorithm>

#include "Kiv/SVG/DictionaryManager.h"
#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/SVGText.h"
#include "SceneTools.h"
#include "core/framework/KIVNode.h"

namespace {

// Every letter is 10 wide and 10 high; blanks are as wide as letters.
std::string evenLetters(const std::string& codes) {
  std::string chars;
  // The font file names a letter by its decimal code, so 'a' is written as 97.
  for (const char c : codes)
    chars += "<Char C='" + std::to_string(int(c)) + "' W='10' H='10' OX='0' OY='0' BX='0' BY='0' BW='10' BH='10'/>";
  // Unicode keeps the joined shapes of Arabic letters here. The last one, 0xFEFC, is a form of lam
  // and alef in one, which the Arabic test needs.
  for (int code = 0xFE80; code < 0xFEFD; code++)
    chars += "<Char C='" + std::to_string(code) + "' W='10' H='10' OX='0' OY='0' BX='0' BY='0' BW='10' BH='10'/>";
  return "<Font><Properties fontScaling='1' fontSpacing='1' lineSpacing='1'/>"
         "<Header><Bitmap Count='1'/><Stats Entries='500'/></Header>"
         "<Font Index='0' BitmapIndex='0' BitmapWidth='100' BitmapHeight='100'>" +
         chars + "</Font></Font>";
}

class SVGTextTest : public SceneTest {
 protected:
  // The font and the phrases are written first, because the setters below refer to them by file
  // name.
  SVGTextTest() {
    Write("AssetManager/Fonts/Even.xml", evenLetters("/%0123456789abcdefghij"));
    Write("Database/Localization.xml",
          "<Words><Phrase tag='Greeting'><english>abc</english><german>abcde</german></Phrase></Words>");
    m_text.SetSVGSourceFormat(eUIT);
    m_text.SetFont("Even");
    m_text.SetFontSize(10);
    m_text.SetDictionary("Localization.xml");
  }
  // The rows of letters as "x,x x,x", by where each letter begins, in tens.
  std::string Rows() {
    // A new upper edge starts a new row. Blanks have no quad but leave a gap: "abc de" gives
    // 01245. Columns are written without a separator, so rows should stay within ten letters.
    std::string rows;
    float row = -1;
    for (auto& quad : m_text.GetQuads()) {
      if (quad.m_TopLeft.y != row && !rows.empty()) rows += ' ';
      rows += std::to_string(int(quad.m_TopLeft.x / 10));
      row = quad.m_TopLeft.y;
    }
    return rows;
  }
  // The edges of a letter in the order left, top, right, bottom.
  Vector4 Place(size_t letter) {
    const auto& place = m_text.GetQuads()[letter].GetPlace();
    return {place[0], place[1], place[2], place[3]};
  }
  void SetWrapped(const std::string& text, float width) {
    m_text.SetTextBox(SVGTextBox_Wrap, {0, 0}, {width, 100});
    m_text.SetText(text);
  }

  // The managers are declared before the text, so they exist before it and are destroyed after it.
  FontManager m_fonts;
  DictionaryManager m_dictionaries;
  SVGText m_text;
};

TEST_F(SVGTextTest, NumbersAndTimesAreWritten) {
  // 90061 seconds are one day, one hour, one minute and one second; without a field for days they
  // make 25 hours. "Longest" shows a single unit: 43200, exactly half a day, stays "12h", while
  // 50000 already counts as a day. 1799 is cut to 29 minutes, not rounded up to 30.
  const struct {
    int value;
    SVGTextNumberFormat format;
    const char* text;
  } cases[] = {
      {1234567, SVGTextNumberFormat_Separated, "1,234,567"},
      {-1234, SVGTextNumberFormat_Separated, "-1,234"},
      {-123, SVGTextNumberFormat_Separated, "-123"},
      {3725, SVGTextNumberFormat_HH_MM, "01:02"},
      {90061, SVGTextNumberFormat_HH_MM_SS, "25:01:01"},
      {90061, SVGTextNumberFormat_dDD_hHH_mMM_sSS, "01d 01h 01m 01s"},
      {90061, SVGTextNumberFormat_dDDhHHmMM, "01d01h01m"},
      {3661, SVGTextNumberFormat_hH_mM_sS, "1h 1m 1s"},
      {3000, SVGTextNumberFormat_hHmM, "50m"},
      {5, SVGTextNumberFormat_hHmM, "0m"},
      {7322, SVGTextNumberFormat_hHmMsS, "2h2m2s"},
      {3725, SVGTextNumberFormat_dDD_hHH_mMM_sSS_Longest, "01h"},
      {43200, SVGTextNumberFormat_dD_hH_mM_sS_Longest, "12h"},
      {50000, SVGTextNumberFormat_dD_hH_mM_sS_Longest, "1d"},
      {1799, SVGTextNumberFormat_dD_hH_mM_sS_Longest, "29m"},
      {90061, SVGTextNumberFormat_dD_hH_mM_sS_Longest2, "1d 1h"},
      {3725, SVGTextNumberFormat_dD_hH_mM_sS_Longest2, "1h 2m"},
      {59, SVGTextNumberFormat_dD_hH_mM_sS_Longest2, "59s"},
      {0, SVGTextNumberFormat_dD_hH_mM_sS_Longest2, "0s"},
      {5, SVGTextNumberFormat_Total, ""},
  };
  for (auto& [value, format, text] : cases) EXPECT_EQ(SVGText::FormatNumber(value, format), text);
}

TEST_F(SVGTextTest, PhrasesFollowTheLanguage) {
  m_text.SetTextTag("Greeting");
  EXPECT_EQ(Rows(), "012");
  m_dictionaries.GetDictionary()->SetLanguage("german");
  // A change of language alone leaves the laid-out text as it is. Touch() makes it look up its
  // phrase again.
  EXPECT_EQ(Rows(), "012");
  m_text.Touch();
  EXPECT_EQ(Rows(), "01234");
  m_text.SetTextTag("'ab'");
  EXPECT_EQ(Rows(), "01") << "quoted words are shown without their quotes";
  m_text.SetTextTag("abcd");
  EXPECT_EQ(Rows(), "0123") << "a tag without a phrase is shown itself";
  m_text.SetNumber(12, SVGTextNumberFormat_General);
  m_text.SetTextTag("Greeting");
  // The number is the same as before, but a phrase was set in between. Comparing with the last
  // number alone would leave the phrase standing.
  m_text.SetNumber(12, SVGTextNumberFormat_General);
  EXPECT_EQ(m_text.GetText(), "12");
}

TEST_F(SVGTextTest, WordsMoveToTheNextLineWhole) {
  // A line of 65 holds six letters. "abc de" fills it, so "fgh" starts the next one.
  SetWrapped("abc de fgh", 65);
  EXPECT_EQ(Rows(), "01245 012");
  // Four letters fit into 45. The d would be the fifth, so "cd" moves as a whole and f follows
  // behind its blank in column 3.
  SetWrapped("ab cd f", 45);
  EXPECT_EQ(Rows(), "01 013") << "the blank behind a word that moved stays";
  SetWrapped("ab abcdefgh", 45);
  EXPECT_EQ(Rows(), "01 0123 0123") << "a word that fills more than a line is broken";
  SetWrapped("abc", 5);
  EXPECT_EQ(Rows(), "0 0 0") << "every line has a letter at least";
  SetWrapped("a\nb", 50);
  EXPECT_EQ(m_text.GetQuads()[1].m_TopLeft.y - m_text.GetQuads()[0].m_TopLeft.y, 15);
}

TEST_F(SVGTextTest, TextStandsInItsBox) {
  SetWrapped("ab", 100);
  m_text.SetAlignment(SVGTextAlignmentHorz_Right);
  m_text.SetAlignment(SVGTextAlignmentVert_Bottom);
  // "ab" is 20 wide and 10 high. In a box of 100 by 100, its right end at 100 puts a at 80 to 90,
  // and its lower edge at 100 puts it at 90 to 100.
  EXPECT_EQ(Place(0), Vector4(80, 90, 90, 100));
  m_text.SetTextBox(SVGTextBox_Fit, {0, 0}, {10, 10});
  // Two letters of 10 must share a width of 10, so each gets 5 and b takes 5 to 10. The height
  // fits already.
  EXPECT_EQ(Place(1), Vector4(5, 0, 10, 10)) << "squeezed across only";
  m_text.SetTextBox(SVGTextBox_None, {0, 0}, {0, 0});
  m_text.SetAutoFontSize({15, 100}, 2, 40);
  EXPECT_EQ(m_text.GetSize().x, 15);
  // The text is 20 wide at size 10, so a width of 15 needs 10 * 15 / 20 = 7.5.
  EXPECT_EQ(m_text.GetFontSize(), 7.5f);
}

// Seen from the left, the first letter stands last. Digits keep their own order.
TEST_F(SVGTextTest, ArabicRunsFromTheRightAndItsLettersJoin) {
  SetWrapped("\u0628\u0628\u0628 12", 200);
  // Six places are used: the letters take 5, 4 and 3, the blank takes 2, and the digits stand at 0
  // and 1 in reading order.
  EXPECT_EQ(Rows(), "54301") << "three letters, then the number to the left of them";
  SetWrapped("\u0628\u0628 \u0628\u0628", 30);
  // Two letters and the blank fill the 30. The blank at the end takes no column, otherwise the
  // first row would be "21".
  EXPECT_EQ(Rows(), "10 10") << "a full line ends where the text ends";
  SetWrapped("\u0644\u0627", 100);
  EXPECT_EQ(m_text.GetQuads().size(), 1u) << "two letters became one";
}

TEST_F(SVGTextTest, LettersAppearOneByOneInAllLayers) {
  // Each layer uses the same font, so a letter makes three quads and four letters make twelve.
  Write("AssetManager/Fonts/Layered.xml",
        "<Font><FontLayer file='Even.xml' type='shadow'/><FontLayer file='Even.xml' type='stroke'/>"
        "<FontLayer file='Even.xml' type='fill'/></Font>");
  m_text.SetFont("Layered");
  m_text.SetText("abcd");
  m_text.TriggerTeleTypeReveal();
  KIVNode::g_PollRate = .02f;  // half a letter
  const auto draw = [&] {
    // Quads of the draw before would be counted again.
    m_renderer.ClearSprites();
    m_text.Render();
    size_t seen = 0;
    // A letter that is still hidden has a quad without extent, whose first and last corners
    // coincide. Only quads with different corners count as seen.
    for (size_t i = 0; i < m_renderer.m_Corners.size(); i += 4)
      seen += m_renderer.m_Corners[i].position != m_renderer.m_Corners[i + 3].position;
    return seen;
  };
  EXPECT_EQ(draw(), 3u) << "the first letter, with its shadow and outline";
  EXPECT_EQ(draw(), 6u);
  // Ten draws are worth five letters, more than the text has left.
  for (int i = 0; i < 10; i++) draw();
  EXPECT_EQ(draw(), 12u);
  EXPECT_FALSE(m_text.IsTeleTyping());
}

}  // namespace
