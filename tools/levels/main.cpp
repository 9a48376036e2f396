// Writes built-in worlds in the same checksum envelope as saves, so that the game reads both with the same code.
//
//   levels FOLDER SOURCE.json...     writes FOLDER/SOURCE

#include <cstdio>
#include <filesystem>

#include "ToolFiles.h"
#include "core/framework/data/MD5TextFile.h"
#include "engine/base/SourceLines.h"
#include "engine/files/Files.h"

static void seal(const std::string& source, const std::string& folder) {
  const std::string target = folder + "/" + std::filesystem::path(source).stem().string();
  if (!MD5TextFile().WriteData(readJsonObject(source).Write(), target))
    throw SourceError(target, 0, "cannot be written");
}

int main(int count, char** words) try {
  if (count < 3) {
    std::fprintf(stderr, "levels FOLDER SOURCE.json...\n");
    return 2;
  }
  files::makeFolder(words[1]);
  for (int i = 2; i < count; i++) seal(words[i], words[1]);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
