#include <algorithm>

#include "Kiv/SVG/SceneTools.h"
#include "Kiv/SVG/sprites/SpriteMeshBatcher.h"
#include "Kiv/SVG/text/BidiText.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/OnGUIRenderer.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/KIVNode.h"
#include "engine/drawing/textures/Texture.h"

namespace {

// Every letter is 10 wide and 10 high; blanks are as wide as letters.
std::string evenLetters(const std::string& codes) {
  std::string chars;
  for (const char c : codes)
    chars += "<Char C='" + std::to_string(int(c)) + "' W='10' H='10' OX='0' OY='0' BX='0' BY='0' BW='10' BH='10'/>";
  for (int code = 0xFE80; code < 0xFEFD; code++)
    chars += "<Char C='" + std::to_string(code) + "' W='10' H='10' OX='0' OY='0' BX='0' BY='0' BW='10' BH='10'/>";
  return "<Font><Properties fontScaling='1' fontSpacing='1' lineSpacing='1'/>"
         "<Header><Bitmap Count='1'/><Stats Entries='500'/></Header>"
         "<Font Index='0' BitmapIndex='0' BitmapWidth='100' BitmapHeight='100'>" +
         chars + "</Font></Font>";
}

class SVGTextTest : public SceneTest {
 protected:
  SVGTextTest() {
    Write("AssetManager/Fonts/Even.xml", evenLetters("/%()0123456789abcdefghij"));
    Write("Database/Localization.xml",
          "<Words><Phrase tag='Greeting'><english>abc</english><german>abcde</german></Phrase></Words>");
    m_text.SetSVGSourceFormat(eUIT);
    m_text.SetFont("Even");
    m_text.SetFontSize(10);
    m_text.SetDictionary("Localization.xml");
  }
  // One word for each line of text, with the x position of every letter divided by ten: "01 012".
  std::string Rows() {
    std::string rows;
    float row = -1;
    for (auto& quad : m_text.GetQuads()) {
      if (quad.m_TopLeft.y != row && !rows.empty()) rows += ' ';
      rows += std::to_string(int(quad.m_TopLeft.x / 10));
      row = quad.m_TopLeft.y;
    }
    return rows;
  }
  Vector4 RectOf(size_t letter) {
    const auto& rect = m_text.GetQuads()[letter].GetRect();
    return {rect[0], rect[1], rect[2], rect[3]};
  }
  void SetWrapped(const std::string& text, float width) {
    m_text.SetTextBox(SVGTextBox_Wrap, {0, 0}, {width, 100});
    m_text.SetText(text);
  }

  FontManager m_fonts;
  DictionaryManager m_dictionaries;
  SVGText m_text;
};

TEST_F(SVGTextTest, FormatsNumbersAndTimes) {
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
  EXPECT_EQ(Rows(), "012");
  m_text.Touch();
  EXPECT_EQ(Rows(), "01234");
  m_text.SetTextTag("'ab'");
  EXPECT_EQ(Rows(), "01") << "quoted words are shown without their quotes";
  m_text.SetTextTag("abcd");
  EXPECT_EQ(Rows(), "0123") << "a tag without a phrase is shown itself";
  m_text.SetNumber(12, SVGTextNumberFormat_General);
  m_text.SetTextTag("Greeting");
  m_text.SetNumber(12, SVGTextNumberFormat_General);
  EXPECT_EQ(m_text.GetText(), "12");
}

TEST_F(SVGTextTest, WrapsAtWordBoundaries) {
  SetWrapped("abc de fgh", 65);
  EXPECT_EQ(Rows(), "01245 012");
  SetWrapped("ab cd f", 45);
  EXPECT_EQ(Rows(), "01 013") << "the space after a word that moved to the next line is kept";
  SetWrapped("ab abcdefgh", 45);
  EXPECT_EQ(Rows(), "01 0123 0123") << "a word that fills more than a line is broken";
  SetWrapped("abc", 5);
  EXPECT_EQ(Rows(), "0 0 0") << "every line has at least one letter";
  SetWrapped("ab cd\u00A0e", 55);
  EXPECT_EQ(Rows(), "01 013") << "a text does not wrap at a no-break space";
  SetWrapped("abcd     e", 45);
  EXPECT_EQ(Rows(), "0123 0") << "spaces at a line break are dropped";
  EXPECT_EQ(RectOf(4).y, 10);
  SetWrapped("a\nb\r\nc", 50);
  EXPECT_EQ(RectOf(1).y, 15);
  EXPECT_EQ(RectOf(2).y, 45);

  m_text.SetSVGSourceFormat(eSVG);
  SetWrapped("ab abcdef g", 45);
  EXPECT_EQ(Rows(), "01 012345 0") << "text that is aligned around its position wraps a word only once";
  SetWrapped("abc", 5);
  EXPECT_EQ(Rows(), "0 0 0");
}

TEST_F(SVGTextTest, WithoutABoxTextIsAlignedAroundItsPosition) {
  m_text.SetSVGSourceFormat(eSVG);
  m_text.SetTextBoxSize({1000, 1000});
  m_text.SetText("abcd");
  m_text.SetAlignment(SVGTextAlignmentHorz_Centre);
  m_text.SetAlignment(SVGTextAlignmentVert_Middle);
  EXPECT_EQ(RectOf(0), Vector4(-20, -5, -10, 5));
  m_text.SetAlignment(SVGTextAlignmentHorz_Right);
  m_text.SetAlignment(SVGTextAlignmentVert_Bottom);
  EXPECT_EQ(RectOf(3), Vector4(-10, -10, 0, 0));

  m_text.SetAlignment(SVGTextAlignmentVert_Middle);
  m_text.SetTextBoxType(SVGTextBox_Wrap);
  m_text.SetPosition({100, 0, 0, 0});
  SVGText copy(m_text, 4);
  EXPECT_EQ(copy.GetBounds().tl, Vector2(60, 495)) << "it is centred vertically only in a box that wraps";
}

// A smaller font can make wrapped text wider: at size 14, both words fit on one line.
TEST_F(SVGTextTest, TheAutomaticSizeIsTheLargestThatFits) {
  SetWrapped("ab cd", 70);
  m_text.SetAutoFontSize({30, 100}, 1, 20);
  EXPECT_EQ(m_text.GetFontSize(), 15);
  m_text.SetText("a");
  EXPECT_EQ(m_text.GetFontSize(), 20) << "it grows again";
  m_text.SetAutoFontSize({1, 1}, 3.2f, 20);
  EXPECT_EQ(m_text.GetFontSize(), 3.2f);
  m_text.DisableAutoFontSize(40);
  EXPECT_EQ(m_text.GetSize(), Vector2(40));
}

TEST_F(SVGTextTest, BoundsIncludeTheLatestText) {
  m_text.SetText("abcd");
  EXPECT_EQ(m_text.GetBoundsExlcudeChildren().br, Vector2(40, 10));
}

TEST_F(SVGTextTest, AlignsAndFitsTextInItsBox) {
  SetWrapped("ab", 100);
  m_text.SetAlignment(SVGTextAlignmentHorz_Right);
  m_text.SetAlignment(SVGTextAlignmentVert_Bottom);
  EXPECT_EQ(RectOf(0), Vector4(80, 90, 90, 100));
  m_text.SetTextBox(SVGTextBox_Fit, {0, 0}, {10, 10});
  EXPECT_EQ(RectOf(1), Vector4(5, 0, 10, 10)) << "compressed horizontally only";
  SetWrapped("12345", 25);
  EXPECT_EQ(Rows(), "01 01 1");
  m_text.SetNumber(54321, SVGTextNumberFormat_General);
  EXPECT_EQ(Rows(), "00112") << "a number stays on one line";
  EXPECT_EQ(RectOf(4).z, 25);

  SetWrapped("ab", 100);
  m_text.SetTextBox(SVGTextBox_None, {0, 0}, {0, 0});
  m_text.SetAutoFontSize({15, 100}, 2, 40);
  EXPECT_EQ(m_text.GetSize().x, 15);
  EXPECT_EQ(m_text.GetFontSize(), 7.5f);
}

// From left to right, the letters are in reverse order and the digits are not.
TEST_F(SVGTextTest, ArabicIsShapedReorderedAndRightAligned) {
  SetWrapped("\u0628\u0628\u0628 12", 60);
  EXPECT_EQ(Rows(), "54301") << "three letters, then the number to the left of them";
  SetWrapped("\u0628\u0628 \u0628\u0628", 30);
  EXPECT_EQ(Rows(), "21 21") << "lines begin at the right edge of the box";
  EXPECT_TRUE(m_text.IsRightToLeft());
  m_text.SetAlignment(SVGTextAlignmentHorz_Centre);
  SetWrapped("\u0628\u0628 \u0628\u0628", 40);
  EXPECT_EQ(Rows(), "21 21");
  m_text.SetAlignment(SVGTextAlignmentHorz_Left);
  SetWrapped("\u0644\u0627", 100);
  EXPECT_EQ(m_text.GetQuads().size(), 1u) << "two letters became one";
}

TEST_F(SVGTextTest, VisualTextReordersEachLineSeparately) {
  BidiText words;
  words.SetText("\u0628\u0628\n\u0628 12");
  EXPECT_TRUE(words.GetVisualText() == u"\uFE90\uFE91\n12 \uFE8F");
}

TEST_F(SVGTextTest, MixedTextFollowsTheDirectionOfMostWords) {
  SetWrapped("ab \u0628 \u0628", 60);
  EXPECT_EQ(Rows(), "4520") << "a Latin name at the start of an Arabic sentence stands at the right";
  SetWrapped("\u0628\u0628 a b", 200);
  EXPECT_EQ(Rows(), "1035") << "an Arabic name at the start of another sentence stands at the left";
  SetWrapped("\u0628 \u0628 a b", 55);
  EXPECT_EQ(Rows(), "420 4") << "the first of two Latin words stays on the first line";
  SetWrapped("\u0628\u0628\n\u0628 1", 30);
  EXPECT_EQ(Rows(), "21 20");

  BidiText words;
  words.SetText("\u0628\u0628\u0628 (\u0628)");
  EXPECT_EQ(words.GetCharacters(), u"\uFE91\uFE92\uFE90 )\uFE8F(")
      << "first, middle, last and single form; brackets turn";
}

// A font with two textures and glyphs of different widths and heights.
class UnevenTextTest : public SVGTextTest {
 protected:
  UnevenTextTest() {
    const auto letter = [](char c, int width, int height, int left = 0) {
      return "<Char C='" + std::to_string(int(c)) + "' W='" + std::to_string(width) + "' H='10' OX='" +
             std::to_string(left) + "' OY='0' BX='0' BY='0' BW='" + std::to_string(width) + "' BH='" +
             std::to_string(height) + "'/>";
    };
    Write("AssetManager/Fonts/Uneven.xml",
          "<Font><Properties fontScaling='1' fontSpacing='1' lineSpacing='1'/>"
          "<Header><Bitmap Count='2'/><Stats Entries='9'/></Header><Font Index='0' BitmapIndex='1'>" +
              letter('/', 6, 10) + letter('9', 10, 10) + letter('1', 4, 10) +
              "</Font><Font Index='0' BitmapIndex='2'>" + letter('g', 12, 14, 2) + "</Font></Font>");
    m_text.SetFont("Uneven");
  }
};

TEST_F(UnevenTextTest, DigitsCanHaveAFixedWidthAndSingleLinesAFixedHeight) {
  m_text.SetText("1g1?1");
  EXPECT_EQ(RectOf(3).x, 20) << "characters that the font lacks have no width";
  m_text.SetFixedWidth(SVGTextFixedWidth_Numbers);
  EXPECT_EQ(RectOf(0).x, 3);
  EXPECT_EQ(RectOf(2).x, 25);
  SVGText::ToggleKerning();
  m_text.Touch();
  EXPECT_EQ(RectOf(2).x, 27);
  SVGText::ToggleKerning();

  m_text.SetAlignment(SVGTextAlignmentVert_Middle);
  for (const char* words : {"9", "g", "g\n"}) {
    SetWrapped(words, 100);
    EXPECT_EQ(RectOf(0).y, 45) << words;
  }
}

TEST_F(UnevenTextTest, GlyphsUseTheirOwnTextures) {
  auto& batcher = Scenes::CreateObject("Batcher").AddComponent<SpriteMeshBatcher>();
  SVGHost::Get().renderer = &batcher;
  const FontLayer& layer = m_fonts.GetFont("Uneven")->GetLayer(0);
  for (int i = 0; i < 2; i++) layer.GetFontTexture(i)->m_Texture = Texture::Create("Letters", 1, 1);
  m_text.SetText("1 gg 11");
  m_text.Render();
  batcher.FlushSprites();
  const auto& batches = batcher.GetBatches();
  ASSERT_EQ(batches.size(), 2u) << "the sprites of a single layer are grouped by texture";
  EXPECT_EQ(batches[0].indexCount, 3u * 6);
  EXPECT_EQ(batches[1].indexCount, 2u * 6);
  EXPECT_EQ(batches[1].texture, layer.GetFontTexture(1)->m_Texture);
}

TEST_F(SVGTextTest, ShowsBoxAndExtentForDevelopers) {
  SVGText::ToggleShowTextExtent();
  SetWrapped("ab", 50);
  m_text.SetAlignment(SVGTextAlignmentVert_Bottom);
  EXPECT_EQ(RectOf(0), Vector4(0, 0, 50, 100));
  EXPECT_EQ(RectOf(1), Vector4(0, 90, 20, 100));
  EXPECT_EQ(m_text.GetSize(), Vector2(20, 10));
  SVGText::ToggleShowTextExtent();
}

class LayeredTextTest : public SVGTextTest {
 protected:
  LayeredTextTest() {
    Write("AssetManager/Fonts/Layered.xml",
          "<Font><FontLayer file='Even.xml' type='Shadow'/><FontLayer file='Even.xml' type='stroke'/>"
          "<FontLayer file='Even.xml' type='fill'/></Font>");
    m_text.SetFont("Layered");
    KIVNode::g_PollRate = .02f;  // in which half a letter appears, or a whole one disappears
  }
  // How many quads the last of these frames shows.
  size_t Draw(int frames = 1) {
    for (; frames > 0; frames--) {
      m_renderer.ClearSprites();
      m_text.Render();
    }
    return m_renderer.m_Corners.size() / 4;
  }
  float WidthOf(size_t quad) const {
    return m_renderer.m_Corners[quad * 4 + 1].position.x - m_renderer.m_Corners[quad * 4].position.x;
  }
};

TEST_F(LayeredTextTest, LayersHaveTheirOwnColourAndShareTheOpacity) {
  SVGEntity parent;
  parent.SetColour({0, 0, 1, .5f});
  parent.AddChild(m_text);
  m_text.SetText("a");
  Draw();
  m_text.SetStrokeColour({1, 0, 0, 1});
  m_text.SetFillColour({0, 1, 0, 1});
  ASSERT_EQ(Draw(), 3u);
  EXPECT_EQ(m_renderer.m_Corners[0].colour, ColourBytes({0, 0, 0, .5f}));
  EXPECT_EQ(m_renderer.m_Corners[4].colour, ColourBytes({1, 0, 0, .5f}));
  EXPECT_EQ(m_renderer.m_Corners[8].colour, ColourBytes({0, 1, 0, .5f}));
  parent.RemoveChild(m_text);
}

TEST_F(LayeredTextTest, TypewriterRevealsTheSameGlyphInAllLayers) {
  m_text.SetText("abcd");
  m_text.TriggerTeleTypeReveal();
  EXPECT_EQ(Draw(), 3u) << "the first letter, with its shadow and outline";
  EXPECT_EQ(Draw(), 6u);
  EXPECT_FLOAT_EQ(WidthOf(4), 10);
  EXPECT_FLOAT_EQ(WidthOf(5), 14) << "a letter is larger while it appears";
  EXPECT_EQ(Draw(10), 12u);
  EXPECT_FALSE(m_text.IsTeleTyping());
  m_text.TriggerTeleTypeRemoval();
  EXPECT_EQ(Draw(2), 9u);
  EXPECT_EQ(Draw(3), 0u);
  EXPECT_FALSE(m_text.IsTeleTyping());

  m_text.SetText("");
  m_text.TriggerTeleTypeReveal();
  Draw();
  EXPECT_FALSE(m_text.IsTeleTyping()) << "an empty text is complete at once";
}

TEST_F(SVGTextTest, SystemFontReplacesTheQuads) {
  m_text.SetText("ab");
  m_text.SetSystemFont("Nowhere", 1, 0);
  EXPECT_FALSE(OnGUIRenderer::IsInstanced());
  m_text.SetSystemFont("Even", 1, 2);
  EXPECT_TRUE(OnGUIRenderer::IsInstanced());
  m_text.Render();
  EXPECT_TRUE(m_renderer.m_Corners.empty());
  m_text.HideSystemFont(true);
  m_text.Render();
  EXPECT_EQ(m_renderer.m_Corners.size(), 8u);
}

}  // namespace
