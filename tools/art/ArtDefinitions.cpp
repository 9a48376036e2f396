#include "ArtDefinitions.h"

#include <charconv>

namespace {

int wholeNumber(const SourceLine& line, const std::string& text, const char* meaning) {
  int value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  if (error != std::errc() || end != text.data() + text.size() || value < 1 || value > 8192)
    throw SourceError(line, std::string(meaning) + " should be a whole number, not \"" + text + "\"");
  return value;
}

ArtDefinitions::Page readPage(const SourceLine& line) {
  ArtDefinitions::Page page;
  page.path = line.Argument(0, "its path");
  page.levels = wholeNumber(line, line.Get("levels", "1"), "levels");
  page.line = line;
  for (auto& part : line.body) {
    auto& words = part.arguments;
    part.Argument(0, "a name");
    if (part.word == "take") {
      page.sources.insert(page.sources.end(), words.begin(), words.end());
    } else if (part.word == "size") {
      const int size = wholeNumber(part, words[0], "the size");
      for (size_t i = 1; i < words.size(); i++) page.sizes.push_back({words[i], size});
    } else if (part.word == "alias") {
      page.aliases.push_back({words[0], part.Argument(1, "the drawing")});
    } else if (part.word == "white") {
      page.whites.insert(page.whites.end(), words.begin(), words.end());
    } else {
      throw SourceError(part, "\"" + part.word + "\" is not allowed here; expected take, size, alias or white");
    }
  }
  return page;
}

}  // namespace

void ArtDefinitions::Read(const std::string& path) {
  for (auto& line : readSourceFile(path)) {
    const std::string& where = line.Argument(0, "a path");
    if (line.word == "page") {
      pages.push_back(readPage(line));
    } else if (line.word == "loose") {
      line.Argument(1, "a drawing");
      const int size = line.Find("size") ? wholeNumber(line, line.Get("size"), "size") : 0;
      const std::vector<std::string> names(line.arguments.begin() + 1, line.arguments.end());
      loose.push_back({where, names, size, line.Get("packed", "0") != "0", line});
    } else if (line.word == "copy") {
      copies.push_back({where, line.Argument(1, "a folder"), line.Get("packed", "0") != "0"});
    } else {
      throw SourceError(line, "\"" + line.word + "\" is not allowed here; expected page, loose or copy");
    }
  }
}
