/*
 * Checks the envelope that stores a text together with its checksum. Text goes in through
 * WriteData or GenerateData and comes back through LoadData or LoadDataFromBuffer. Reading reports
 * two separate things: whether a payload was found at all, and whether the checksum belongs to it.
 * The damaged examples cover the combinations that can occur.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "core/framework/data/MD5TextFile.h"
#include "core/framework/data/SaveGame.h"
#include "core/framework/data/SaveGameFormat.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

namespace {

std::string testFile(const std::string& name) { return testing::TempDir() + "MD5TextFileTest_" + name; }

TEST(MD5TextFile, WritesOnlyChecksumAndPayload) {
  MD5TextFile file;
  ASSERT_TRUE(file.WriteData("abc", testFile("envelope")));
  // Compares the whole file, so the order of the members and the absence of spaces are fixed too.
  EXPECT_EQ(files::read(testFile("envelope")), R"({"checksum":")" + file.GetCheckSum() + R"(","payload":"abc"})");
  EXPECT_EQ(file.GetCheckSum().size(), 32u);
  EXPECT_EQ(file.GetCheckSum().find_first_not_of("0123456789ABCDEF"), std::string::npos);

  MD5TextFile again;
  again.LoadData(testFile("envelope"));
  EXPECT_TRUE(again.IsCheckSumValid());
  EXPECT_EQ(again.GetData(), "abc");
}

// Players name their villagers, so the file must be valid with any characters.
TEST(MD5TextFile, RestoresEveryText) {
  EXPECT_EQ(MD5TextFile::CalculateMD5Hash("caf\u00e9 \u2764"), MD5TextFile::CalculateMD5Hash("caf? ?"));
  // The checksum sees a question mark for each UTF-16 unit outside ASCII. This character needs two
  // units and therefore gives two marks, while the accented letter above gives one. Texts that
  // differ in such characters alone share a checksum.
  EXPECT_EQ(MD5TextFile::CalculateMD5Hash("\U0001F41F"), MD5TextFile::CalculateMD5Hash("??"));
  // The texts cover quotes that need escaping, an incomplete UTF-8 sequence and a zero character.
  // The last one passes its length because a plain literal would end at the zero.
  for (const std::string& payload :
       {std::string("{\"Name\":\"Zo\u00eb \\\"the \U0001F41F\\\"\"}"),
        std::string("cut in the middle of a letter: \xF0\x9F"), std::string("line\nfeed\t\\ and \0 zero", 21)}) {
    MD5TextFile written, read;
    written.GenerateData(payload);
    read.LoadDataFromBuffer(written.GetData());
    EXPECT_TRUE(read.IsCheckSumValid()) << payload;
  }
}

TEST(MD5TextFile, DetectsDamagedFiles) {
  MD5TextFile good;
  good.GenerateData(R"({"Coins":5})");
  const std::string text = good.GetData(), sum = good.GetCheckSum();
  std::string lowerSum = sum;
  for (char& c : lowerSum) c = char(std::tolower(c));
  const auto replaced = [&](std::string from, std::string to) {
    return std::string(text).replace(text.find(from), from.size(), to);
  };

  const struct {
    const char* what;
    std::string text;
    // An edited payload is still loaded but not valid, so callers have to ask for both. The
    // checksum must match in case as well. An empty payload, or one that is not a string, counts
    // as not loaded.
    bool loaded, valid;
  } cases[] = {
      {"as written", text, true, true},
      {"with a byte-order mark", "\xEF\xBB\xBF" + text, true, true},
      {"edited payload", replaced("5}", "500}"), true, false},
      {"checksum in small letters", replaced(sum, lowerSum), true, false},
      {"no checksum", R"({"payload":"abc"})", true, false},
      {"empty payload", R"({"checksum":"","payload":""})", false, false},
      {"payload of another kind", R"({"checksum":"","payload":{"Coins":5}})", false, false},
      {"cut", text.substr(0, text.size() - 3), false, false},
      {"empty file", "", false, false},
      {"zeros, as after a power cut", std::string(300, '\0'), false, false},
      {"not an envelope", "[1,2,3]", false, false},
      {"nested without end", std::string(100000, '['), false, false},
  };
  // The deeply nested example also makes sure that parsing gives up in time instead of exhausting
  // the stack.
  for (const auto& example : cases) {
    MD5TextFile file;
    file.LoadDataFromBuffer(example.text);
    EXPECT_EQ(file.IsDataLoaded(), example.loaded) << example.what;
    EXPECT_EQ(file.IsCheckSumValid(), example.valid) << example.what;
  }
}

}  // namespace
