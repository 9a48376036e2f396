/*
 * Loads texts through the resource functions from a temporary data folder that is set up anew for
 * each test. Names may omit the extension, must not lead out of the folder, and are remembered
 * when nothing was found.
 */
#include <filesystem>
#include <gtest/gtest.h>

#include "engine/files/Files.h"
#include "engine/files/Resources.h"

namespace {

class ResourcesTest : public ::testing::Test {
 protected:
  void SetUp() override {
    char name[] = "/tmp/resourcesXXXXXX";
    folder = mkdtemp(name);
    files::makeFolder(folder + "/data/Database");
    Resources::SetFolder(folder + "/data");
  }
  void TearDown() override { std::filesystem::remove_all(folder); }
  void Write(const std::string& path, std::string_view text) { ASSERT_TRUE(files::replace(folder + "/" + path, text)); }
  std::string folder;
};

TEST_F(ResourcesTest, NamesMayContainDots) {
  // The byte order mark at the start must not appear in the loaded text.
  Write("data/Database/Economy.Economy.csv", "\xEF\xBB\xBFid");
  Write("data/Database/Dictionary.xml", "<a/>");
  EXPECT_EQ(Resources::LoadText("Database/Economy.Economy"), "id");
  EXPECT_EQ(Resources::LoadText("Database/Dictionary.xml"), "<a/>");
  EXPECT_EQ(Resources::LoadText("Database/Dictionary"), "<a/>");
  // Only one extension may be missing from a name, and here two parts are.
  EXPECT_FALSE(Resources::LoadText("Database/Economy"));
}

TEST_F(ResourcesTest, ReadsNothingOutsideTheFolder) {
  // This lies beside the data folder, so "../secret" would reach it if it were followed.
  Write("secret.txt", "x");
  for (const char* path : {"", "../secret", "Database/../../secret.txt", "/etc/passwd", "Database"})
    EXPECT_FALSE(Resources::LoadText(path)) << path;
}

TEST_F(ResourcesTest, MissingFilesAreRememberedUntilReleased) {
  EXPECT_FALSE(Resources::LoadText("Database/Late"));
  Write("data/Database/Late.txt", "here");
  EXPECT_FALSE(Resources::LoadText("Database/Late"));
  std::string missing;
  Resources::ForEachMissing([](const std::string& path, void* user) { *static_cast<std::string*>(user) += path; },
                            &missing);
  // The path is listed once although it was requested twice.
  EXPECT_EQ(missing, "Database/Late");
  Resources::ReleaseUnused();
  EXPECT_EQ(Resources::LoadText("Database/Late"), "here");
}

}  // namespace
