/*
 * Builds glyph sheets from short XML texts and checks the glyphs and metrics that are read from
 * them. The helpers assemble the XML: a header with the number of textures and the most glyphs to
 * keep, followed by fonts made of glyphs that differ only in character and width.
 */
#include <gtest/gtest.h>
#include <pugixml.hpp>
#include <string>

#include "engine/base/Maths.h"
#include "engine/drawing/textures/GlyphSheet.h"

namespace {

GlyphSheet read(const std::string& text) {
  pugi::xml_document document;
  document.load_string(text.c_str());
  GlyphSheet sheet;
  sheet.Read(document.document_element(), "Fonts/Test");
  return sheet;
}

std::string header(int textures, int most) {
  return "<Layer><Header><Bitmap Count='" + std::to_string(textures) + "'/><Stats Entries='" + std::to_string(most) +
         "'/></Header>";
}
std::string glyph(char c, int width) {
  return "<Char C='" + std::to_string(c) + "' W='" + std::to_string(width) +
         "' H='30' OX='-2' OY='1' BX='10' BY='20' BW='30' BH='40'/>";
}

TEST(GlyphSheet, ReadsGlyphRectanglesAndMetrics) {
  const GlyphSheet sheet = read(header(1, 9) + "<Font Index='0' BitmapIndex='0' BitmapWidth='256' BitmapHeight='128'>" +
                                glyph('a', 12) + glyph('b', 20) + glyph('7', 16) + "</Font></Layer>");
  const GlyphSheet::Glyph* a = sheet.Find('a');
  ASSERT_TRUE(a);
  // The position is 10 / 256 and 20 / 128, but the extent has half a texel added: 30.5 / 256 and
  // 40.5 / 128.
  EXPECT_EQ(Vector4(a->m_U, a->m_V, a->m_DU, a->m_DV), Vector4(.0390625f, .15625f, .119140625f, .31640625f));
  EXPECT_EQ(a->m_SizeX, 30);
  const GlyphSheet::Metrics& metrics = sheet.GetMetrics();
  // The space is a third of 20, the width of the widest glyph, while the width for numbers comes
  // from the digit.
  EXPECT_FLOAT_EQ(metrics.m_SpaceW, 20.f / 3);
  EXPECT_EQ(metrics.m_NumberFixedW, 16);
  EXPECT_EQ(metrics.m_SideLine, -2);
  EXPECT_EQ(metrics.m_BaseLine, 0);
  EXPECT_EQ(sheet.GetMetrics(7).m_LineH, 0);
  EXPECT_EQ(sheet.Find('x'), nullptr);
}

TEST(GlyphSheet, MonospacedFontsHaveAFullWidthSpace) {
  // The letter and the digit are equally wide, so the space is 20 instead of 20 / 3.
  EXPECT_EQ(read(header(1, 9) + "<Font>" + glyph('a', 20) + glyph('3', 20) + "</Font></Layer>").GetMetrics().m_SpaceW,
            20);
}

TEST(GlyphSheet, FindsMissingGlyphsInOtherCharacterSets) {
  const GlyphSheet sheet = read(header(1, 9) + "<Font Index='0'>" + glyph('%', 1) + "</Font><Font Index='1'>" +
                                glyph('%', 2) + "</Font><Font Index='2'>" + glyph('e', 3) + "</Font></Layer>");
  EXPECT_EQ(sheet.Find('e')->m_Width, 3);
  // Set 1 has no 'e', so its own '%' is returned rather than the 'e' of set 2.
  EXPECT_EQ(sheet.Find('e', 1)->m_Width, 2);
  EXPECT_EQ(sheet.Find('?')->m_Width, 1);
}

TEST(GlyphSheet, IgnoresGlyphsWithoutATextureAndExcessiveCounts) {
  // With several textures their indices start at 1, so 0 is invalid.
  const GlyphSheet sheet =
      read(header(3, 4) + "<Font BitmapIndex='0'>" + glyph('a', 1) + "</Font><Font BitmapIndex='3'>" + glyph('b', 1) +
           "</Font><Duplicates FontIndex='0'><Char From='98' C='100' Count='2000000000' OX='5'/></Duplicates>" +
           "<Duplicates FontIndex='2147483647'><Char From='98' C='99'/></Duplicates></Layer>");
  EXPECT_EQ(sheet.Find('a'), nullptr);
  EXPECT_EQ(sheet.Find('b')->m_BitmapIndex, 2);
  // The limit of 4 stops the huge count: 'b' is followed by copies for the codes 100 to 102, which
  // are 'd', 'e' and 'f'. A copy keeps the values of 'b' except those given, here the horizontal
  // offset.
  EXPECT_EQ(sheet.GetGlyphs().size(), 4u);
  EXPECT_EQ(sheet.Find('f')->m_OffsetX, 5);
  EXPECT_EQ(sheet.Find('f')->m_OffsetY, 1);
  EXPECT_EQ(sheet.Find('g'), nullptr);

  EXPECT_EQ(read(header(0, 4) + "<Font>" + glyph('a', 1) + "</Font></Layer>").GetGlyphs().size(), 0u);
  EXPECT_EQ(read("<Layer/>").GetTextureCount(), 0u);
}

}  // namespace
