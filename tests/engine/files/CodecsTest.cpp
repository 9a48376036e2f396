/*
 * Checks the encoders and decoders against known results, then feeds them damaged input. Decoders
 * of Base64 and gzip report failure through an empty optional, whereas the Unicode conversions
 * always give a result and put U+FFFD in place of what is invalid.
 */
#include <gtest/gtest.h>

#include "engine/files/Codecs.h"

namespace {

TEST(Codecs, MatchTheirStandards) {
  EXPECT_EQ(md5Hex("abc"), "900150983cd24fb0d6963f7d28e17f72");
  const std::pair<const char*, const char*> pairs[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}};
  for (auto [plain, coded] : pairs) {
    EXPECT_EQ(toBase64(plain), coded);
    EXPECT_EQ(fromBase64(coded), plain);
  }
  EXPECT_EQ(fromBase64(" Zm\r\n 9v\t"), "foo");
  // In turn: missing padding, too much of it, data after it, a foreign character and nothing but
  // padding.
  for (const char* wrong : {"Zg", "Z===", "Zg==Zg==", "Z*==", "===="}) EXPECT_FALSE(fromBase64(wrong)) << wrong;
}

TEST(Codecs, GunzipRejectsDamagedAndOversizedData) {
  const std::string plain(300000, 'x');
  const std::string packed = gzip(plain);
  EXPECT_EQ(gunzip(packed), plain);
  EXPECT_FALSE(gunzip(packed, plain.size() - 1));
  // A gzip file ends with 8 bytes of checksum and length, so this also cuts into the compressed
  // data.
  EXPECT_FALSE(gunzip(packed.substr(0, packed.size() - 9)));
  EXPECT_FALSE(gunzip("plain text"));
  EXPECT_FALSE(gunzip(""));
}

TEST(Codecs, ConvertsUnicodeAndReplacesInvalidSequences) {
  const std::string text = "aé漢🏝";
  EXPECT_EQ(toUtf16(text), u"aé漢🏝");
  EXPECT_EQ(toUtf8(toUtf16(text)), text);
  EXPECT_EQ(firstCharacters(text, 2), "aé");
  // One letter can become two, as ß does.
  EXPECT_EQ(toUpperCase(text + "яß"), "AÉ漢🏝ЯSS");
  EXPECT_EQ(toUpperCase("deniz ışığı"), "DENIZ IŞIĞI");
  // The flag selects the Turkish rule, in which i keeps its dot.
  EXPECT_EQ(toUpperCase("deniz ışığı", true), "DENİZ IŞIĞI");
  EXPECT_EQ(firstCharacters(text, 9), text);
  // A truncated and an overlong sequence, a lone surrogate, and a code point beyond Unicode.
  EXPECT_EQ(toUtf16("\xE6\xBC"), u"\uFFFD\uFFFD");
  EXPECT_EQ(toUtf16("\xC0\x80"), u"\uFFFD\uFFFD");
  EXPECT_EQ(toUtf16("\xED\xA0\x80"), u"\uFFFD\uFFFD\uFFFD");
  EXPECT_EQ(toUtf16("\xF4\x90\x80\x80"), u"\uFFFD\uFFFD\uFFFD\uFFFD");
  EXPECT_EQ(toUtf8(std::u16string{0xD83C, u'a', 0xDC00}), "\uFFFDa\uFFFD");
}

}  // namespace
