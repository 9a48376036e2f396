#include "DataFolder.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/TextToTexture.h"
#include "engine/drawing/textures/Texture.h"

namespace {

constexpr Colour kRed{1, 0, 0, 1};

// A font whose glyphs are solid rectangles of different widths. The two Arabic glyphs overlap.
class TextToTextureTest : public DataFolderTest {
 protected:
  void LoadFont() {
    Write("AssetManager/Fonts/Block.xml",
          "<Font><Header><Bitmap Count='1'/><Stats Entries='4'/></Header>"
          "<Font Index='0' BitmapIndex='0' BitmapWidth='8' BitmapHeight='8'>"
          "<Char C='119' W='150' H='9' BX='2' BY='2' BW='3' BH='3'/>"
          "<Char C='105' W='30' H='9' BX='2' BY='2' BW='3' BH='3'/>"
          "<Char C='65169' W='4' H='3' OX='-1' SX='6' BX='2' BY='2' BW='3' BH='3'/>"
          "<Char C='65168' W='4' H='3' OX='-1' SX='6' BX='2' BY='2' BW='3' BH='3'/></Font></Font>");
    m_fonts.LoadFont("Block")->GetLayer(0).GetFontTexture(0)->m_Texture = Texture::Create("Ink", 8, 8, Colour{});
  }
  // The x positions in the lowest row of pixels at which glyphs begin and end.
  std::vector<int> Edges(const std::string& text) {
    EXPECT_TRUE(TextToTexture::WriteText(text, *m_target, "Block", false, kRed, nullptr, Vector2(1), false));
    std::vector<int> edges;
    for (int x = 0; x < m_target->GetWidth(); x++)
      if ((m_target->GetPixel(x, 0) == kRed) != (edges.size() % 2 == 1)) edges.push_back(x);
    return edges;
  }
  FontManager m_fonts;
  std::shared_ptr<Texture> m_target = Texture::Create("Sign", 512, 128, Colour{0, 1, 0, 1});
};

TEST_F(TextToTextureTest, CharactersAreWrittenInEvenCells) {
  LoadFont();
  EXPECT_EQ(Edges("w i  "), (std::vector{0, 94, 240, 261}));
  EXPECT_EQ(Edges("w"), (std::vector{186, 316})) << "no larger than the texture is high";
  EXPECT_EQ(Edges(""), std::vector<int>());
  EXPECT_EQ(Edges(std::string(300, 'w')), std::vector<int>()) << "there is no space for so many";
}

TEST_F(TextToTextureTest, ArabicTextIsWrittenJoined) {
  LoadFont();
  const std::vector<int> edges = Edges("\u0628\u0628");
  ASSERT_EQ(edges.size(), 2u);
  EXPECT_NEAR(edges[1] - edges[0], 128 * 10 / 3, 2) << "as wide for their height as in the font";
  EXPECT_NEAR(edges[0] + edges[1], 512, 2) << "in the middle";
}

TEST_F(TextToTextureTest, TheColourMultipliesTheBackground) {
  const auto wood = Texture::Create("Wood", 2, 2, Colour{1, 1, 0, 1});
  const auto write = [&](const char* font) {
    return TextToTexture::WriteText("w", *m_target, font, true, {0, 1, 1, 1}, wood.get(), {5, 2}, true);
  };
  EXPECT_FALSE(write("Missing"));
  EXPECT_EQ(m_target->GetPixel(0, 0), (Colour{0, 1, 0, 1})) << "without a font nothing changes";
  LoadFont();
  EXPECT_TRUE(write("Block"));
  EXPECT_EQ(m_target->GetPixel(0, 0), (Colour{1, 1, 0, 1}));
  EXPECT_EQ(m_target->GetPixel(256, 127), (Colour{0, 1, 0, 1}));
}

}  // namespace
