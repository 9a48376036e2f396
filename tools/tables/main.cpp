// Validates the game's tables and copies them into the data folder.
//
//   tables FOLDER SOURCE.csv SOURCE.json...     writes FOLDER/SOURCE

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <vector>

#include "ToolFiles.h"
#include "engine/base/SourceLines.h"
#include "engine/base/Text.h"

// The game splits rows at every comma, even within quotes, so an extra comma would shift the rest of its row.
static void checkRows(std::string_view text, const std::string& source) {
  const std::vector<std::string_view> lines = split(text, '\n');
  if (lines.size() < 3 || !lines.back().empty())
    throw SourceError(source, 0, "needs a header, at least one row, and a line break at the end");
  const size_t columns = split(lines[0], ',').size();
  for (size_t i = 0; i + 1 < lines.size(); i++) {
    if (lines[i].find_first_of("\"\r\t") != std::string_view::npos)
      throw SourceError(source, int(i + 1),
                        "quotes, tabs and carriage returns are not allowed, because the game would show them");
    const size_t cells = split(lines[i], ',').size();
    if (cells != columns && !lines[i].starts_with("//"))
      throw SourceError(source, int(i + 1),
                        std::to_string(cells) + " cells under " + std::to_string(columns) + " columns");
  }
}

static std::string read(const std::string& source) {
  if (!source.ends_with(".csv")) return readJsonObject(source).Write();
  std::string rows = readSource(source);
  checkRows(rows, source);
  return rows;
}

int main(int count, char** words) try {
  if (count < 3) {
    std::fprintf(stderr, "tables FOLDER SOURCE.csv SOURCE.json...\n");
    return 2;
  }
  for (int i = 2; i < count; i++)
    writeCompiled(std::string(words[1]) + "/" + std::filesystem::path(words[i]).stem().string(), read(words[i]));
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
