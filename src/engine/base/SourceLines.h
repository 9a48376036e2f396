#pragma once
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// The line grammar that all text sources of the game share: scenes, templates, screens, models, clips, land, effects.
//
//   { @guard } WORD { argument } { key=value } [ "{" lines "}" ]      # comment
//
// Blanks separate the words; "quotes" hold blanks together. A block may stand on one line or on many.

// One line with everything that belongs to it.
struct SourceLine {
  std::string word;
  std::vector<std::string> guards, arguments;
  std::vector<std::pair<std::string, std::string>> keys;
  std::vector<SourceLine> body;
  bool hasBody = false;  // braces were there, even if empty
  std::string file;
  int number = 0;

  // The value of a key, or null.
  const std::string* Find(std::string_view key) const;
  // The same, or `otherwise`.
  std::string Get(std::string_view key, const std::string& otherwise = "") const;
  // Argument number `index`; a Mistake that names `meaning` when the line is too short.
  const std::string& Argument(size_t index, std::string_view meaning) const;
  // The same as a number.
  float Number(size_t index, std::string_view meaning) const;
  // The number behind a key, or `otherwise`; `part` chooses one of several between commas.
  float KeyNumber(std::string_view key, float otherwise, size_t part = 0) const;
};

// A mistake in a source, worded for the person who wrote it: "file:line: what is wrong".
struct Mistake : std::runtime_error {
  Mistake(const SourceLine& where, const std::string& what) : Mistake(where.file, where.number, what) {}
  // Line 0 stands for the whole file.
  Mistake(const std::string& file, int line, const std::string& what);
};

// Reads a file, or text that came from it, into its top lines. Throws Mistake for a missing file, an open quote, a
// brace without its partner and blocks nested deeper than any source needs.
std::vector<SourceLine> readSourceFile(const std::string& path);
std::vector<SourceLine> readSourceText(std::string_view text, const std::string& file);
