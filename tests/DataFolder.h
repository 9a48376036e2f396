#pragma once
#include <filesystem>
#include <gtest/gtest.h>
#include <string>
#include <string_view>
#include <unistd.h>

#include "engine/files/Files.h"
#include "engine/files/Resources.h"
#include "engine/objects/Scenes.h"

// Test fixture with a temporary data folder, into which the test writes its own files.
class DataFolderTest : public testing::Test {
 protected:
  DataFolderTest() { Resources::SetFolder(m_folder); }
  ~DataFolderTest() override {
    Scenes::Clear();
    std::filesystem::remove_all(m_folder);
  }
  void Write(const std::string& path, std::string_view text) {
    const std::string file = m_folder + "/" + path;
    files::makeFolder(file.substr(0, file.rfind('/')));
    ASSERT_TRUE(files::replace(file, text));
  }

  const std::string m_folder = testing::TempDir() + "DataFolder" + std::to_string(getpid());
};
