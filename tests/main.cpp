#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

// Every test program gets a folder of its own: tests run side by side, and none may touch what the player has saved.
int main(int count, char** arguments) {
  std::string folder = (std::filesystem::temp_directory_path() / "tavrin-test-XXXXXX").string();
  if (!mkdtemp(folder.data())) {
    std::perror(folder.c_str());
    return 1;
  }
  for (const char* name : {"TEST_TMPDIR", "TMPDIR", "HOME"}) setenv(name, folder.c_str(), 1);
  for (const char* name : {"XDG_DATA_HOME", "XDG_CONFIG_HOME"}) unsetenv(name);

  testing::InitGoogleTest(&count, arguments);
  const int result = RUN_ALL_TESTS();
  std::error_code ignored;
  std::filesystem::remove_all(folder, ignored);
  return result;
}
