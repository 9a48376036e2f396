#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The grammar of the game's text sources: scenes, templates, screens, models, animation clips, terrain and effects.
//
//   { @guard } WORD { argument } { key=value } [ "{" lines "}" ]      # comment
//
// Words are separated by blanks. A word in "quotes" may contain blanks. A block may span several lines.

// A parsed line and its nested block.
struct SourceLine {
  std::string word;
  std::vector<std::string> guards, arguments;
  std::vector<std::pair<std::string, std::string>> keys;
  std::vector<SourceLine> body;
  bool hasBody = false;  // also true for an empty block
  std::string file;
  int number = 0;

  // The value of a key, or null.
  const std::string* Find(std::string_view key) const;
  // The same, or `otherwise`.
  std::string Get(std::string_view key, const std::string& otherwise = "") const;
  // Returns an argument, or throws a SourceError that names `meaning` if it is missing.
  const std::string& Argument(size_t index, std::string_view meaning) const;
  // The same as a number.
  float Number(size_t index, std::string_view meaning) const;
  // A key's value as a number, or `otherwise`. `part` selects an element of a comma-separated list.
  float KeyNumber(std::string_view key, float otherwise, size_t part = 0) const;
};

// An error in a source file, worded for its author as "file:line: what is wrong".
struct SourceError : std::runtime_error {
  SourceError(const SourceLine& where, const std::string& what) : SourceError(where.file, where.number, what) {}
  // Line 0 stands for the whole file.
  SourceError(const std::string& file, int line, const std::string& what);
};

// Parses a file or its text and returns the top-level lines. Throws SourceError for a missing file, an unclosed quote,
// an unmatched brace or excessive nesting.
std::vector<SourceLine> readSourceFile(const std::string& path);
std::vector<SourceLine> readSourceText(std::string_view text, const std::string& file);
