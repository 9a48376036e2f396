/*
 * Exercises the file functions on a real temporary folder, which each test gets for itself and
 * which is deleted afterwards. The main rule is that replacing a file either succeeds completely
 * or leaves the old content, with the new content passing through a file named ".part" beside it.
 * Other failures are reported by the result, and untrusted names must stay below their folder.
 */
#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/files/Files.h"

namespace {

class Files : public ::testing::Test {
 protected:
  void SetUp() override {
    // This must be a writable array, since mkdtemp puts the final name into it.
    char name[] = "/tmp/filesXXXXXX";
    folder = mkdtemp(name);
  }
  void TearDown() override { std::filesystem::remove_all(folder); }
  std::string folder;
};

TEST_F(Files, AFailedWriteKeepsTheOldFile) {
  const std::string path = folder + "/world.dat";
  ASSERT_TRUE(files::replace(path, "old"));

  // Simulates a full disk.
  std::signal(SIGXFSZ, SIG_IGN);
  rlimit before;
  getrlimit(RLIMIT_FSIZE, &before);
  // The hard limit is kept, because an ordinary process could not raise it again.
  const rlimit small{100, before.rlim_max};
  setrlimit(RLIMIT_FSIZE, &small);
  const bool written = files::replace(path, std::string(5000, 'n'));
  // Restored before the checks, as the limit holds for the whole process.
  setrlimit(RLIMIT_FSIZE, &before);

  EXPECT_FALSE(written);
  EXPECT_EQ(files::read(path), "old");
  EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder), {}), 1) << "no leftovers";
  EXPECT_TRUE(files::replace(path, "new"));
  EXPECT_EQ(files::read(path), "new");
}

// The leftover may belong to another user, and can then be removed but not overwritten.
TEST_F(Files, RemovesTheUnfinishedFileOfAnotherRun) {
  const std::string path = folder + "/world.dat", other = folder + "/other";
  ASSERT_TRUE(files::replace(other, "other"));
  // Opening the link for writing would overwrite the file it points to.
  std::filesystem::create_symlink(other, path + ".part");
  EXPECT_TRUE(files::replace(path, "new"));
  EXPECT_EQ(files::read(other), "other") << "it was not opened";
  std::filesystem::create_directory(path + ".part");
  EXPECT_TRUE(files::replace(path, "newer"));
  EXPECT_EQ(files::read(path), "newer");
}

TEST_F(Files, ImpossibleOperationsFailWithoutAnError) {
  EXPECT_FALSE(files::replace(folder + "/missing/world.dat", "x"));
  EXPECT_FALSE(files::replace(folder, "x"));
  EXPECT_FALSE(files::read(folder));
  EXPECT_FALSE(files::read(folder + "/missing"));
  EXPECT_FALSE(files::remove(folder + "/missing"));
  EXPECT_TRUE(files::list(folder + "/missing").empty());
  ASSERT_TRUE(files::replace(folder + "/file", "x"));
  EXPECT_FALSE(files::makeFolder(folder + "/file"));
}

TEST_F(Files, ListsNoFolders) {
  ASSERT_TRUE(files::makeFolder(folder + "/a/b"));
  ASSERT_TRUE(files::replace(folder + "/backup", "12345"));
  const auto entries = files::list(folder);
  ASSERT_EQ(entries.size(), 1u);
  EXPECT_EQ(entries[0].name, "backup");
  EXPECT_EQ(entries[0].size, 5u);
  EXPECT_NEAR(double(entries[0].modified), double(time(nullptr)), 60);
}

TEST_F(Files, RejectsPathsThatLeaveTheirFolder) {
  EXPECT_EQ(files::below("/saves", "a/b..c"), "/saves/a/b..c");
  // Even "a/.." is refused, though it stays inside. The last name needs its length, or it would
  // end at the zero byte.
  for (const std::string& name :
       {std::string(), std::string("/etc/passwd"), std::string("../x"), std::string("a/../../x"), std::string("a/.."),
        std::string("a\\..\\x"), std::string("a\0b", 3)})
    EXPECT_FALSE(files::below("/saves", name)) << name;
}

}  // namespace
