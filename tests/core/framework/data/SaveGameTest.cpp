/*
 * Follows one small save through its life on disk: first start, normal loading, recovery from the
 * backup and the loss of both files. Each step loads into a new object, so a value can only come
 * from a file or from the default. The later tests check when a save touches the disk and how
 * members are found by their short names.
 */
#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>

#include "core/framework/data/SaveGame.h"
#include "core/framework/data/SaveGameFormat.h"
#include "engine/files/Files.h"
#include "engine/files/Json.h"

namespace {

std::string testFile(const std::string& name) { return testing::TempDir() + "SaveGameTest_" + name; }

// A save with one value, which keeps its default when there is nothing to read.
struct Purse : SaveGame {
  int coins = 100;
  bool wasReset = false;

  void Serialize(Json& saveData) override { saveData.Set("Coins", coins); }
  void DeSerialize(const Json& saveData) override { coins = saveData["Coins"].AsInt(); }
  // Just notes the call and leaves the coins alone, so a value of 100 after a failed load shows
  // that nothing was read into them.
  void Reset() override { wasReset = true; }
  std::string GetSavePath() const override { return testFile("purse"); }
};

TEST(SaveGame, IsRestoredFromItsBackupOrKeepsItsDefaults) {
  const std::string path = testFile("purse"), backup = path + ".backup";
  // Files left by an earlier run would be loaded here and hide the first start.
  std::filesystem::remove(path);
  std::filesystem::remove(backup);
  Purse fresh;
  fresh.Load();
  EXPECT_TRUE(fresh.wasReset);
  EXPECT_EQ(fresh.coins, 100);

  fresh.coins = 7;
  ASSERT_TRUE(fresh.Save());
  Purse again;
  again.Load();
  EXPECT_FALSE(again.wasReset);
  EXPECT_EQ(again.coins, 7);

  const auto editCoins = [](const std::string& file) {
    std::string text = *files::read(file);
    // The text was read before the stream empties the file. Changing the payload without its
    // checksum makes the file invalid.
    std::ofstream(file) << text.replace(text.find(":7"), 2, ":9");
  };
  editCoins(path);
  Purse restored;
  restored.Load();
  EXPECT_FALSE(restored.wasReset);
  EXPECT_EQ(restored.coins, 7);
  // Recovery must leave a usable copy on disk, because nothing has been saved since.
  Purse restarted;  // the program ended before it could save
  restarted.Load();
  EXPECT_EQ(restarted.coins, 7);
  // Writes a valid main file again; after that, both copies are damaged and just the defaults
  // remain.
  ASSERT_TRUE(restarted.Save());

  editCoins(path);
  editCoins(backup);
  Purse edited;
  edited.Load();
  EXPECT_TRUE(edited.wasReset);
  EXPECT_EQ(edited.coins, 100);
}

TEST(SaveGame, IsWrittenOnlyIfTheFileDiffers) {
  Purse purse;
  const std::string path = purse.GetSavePath();
  ASSERT_TRUE(purse.Save());
  const std::string saved = *files::read(path);
  const std::filesystem::file_time_type longAgo{};
  // An unchanged old date proves that nothing was written, which comparing the content could not
  // show.
  std::filesystem::last_write_time(path, longAgo);
  ASSERT_TRUE(purse.Save());
  EXPECT_EQ(std::filesystem::last_write_time(path), longAgo);

  // The same object saves again, so it has to look at the file and not merely remember what it
  // wrote last.
  std::filesystem::remove(path);
  ASSERT_TRUE(purse.Save());
  EXPECT_EQ(files::read(path), saved);
  std::ofstream(path) << "changed by another program";
  ASSERT_TRUE(purse.Save());
  EXPECT_EQ(files::read(path), saved);
  purse.coins++;
  ASSERT_TRUE(purse.Save());
  EXPECT_NE(files::read(path), saved);
}

TEST(SaveGame, FindsMembersByShortAndLongNames) {
  EXPECT_EQ(SaveGameFormat::GetOptimisedID("Buildings"), "k");
  EXPECT_EQ(SaveGameFormat::GetOptimisedID("Advertising"), "ai");
  // A name without a short form is returned as it is.
  EXPECT_EQ(SaveGameFormat::GetOptimisedID("FbData"), "FbData");

  const Json both = Json::Parse(R"({"Buildings":1,"k":2})");
  const Json onlyLong = Json::Parse(R"({"Buildings":1})");
  // The short name wins when both are present; the long one is the fallback.
  EXPECT_EQ(SaveGameFormat::GetProperty(both, "Buildings").AsInt(), 2);
  EXPECT_EQ(SaveGameFormat::GetProperty(onlyLong, "Buildings").AsInt(), 1);
  EXPECT_TRUE(SaveGameFormat::GetProperty(onlyLong, "Economy").IsMissing());
}

}  // namespace
