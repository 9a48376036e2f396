/*
 * Reads a folder of comma-separated tables into one list of phrases per language and looks texts
 * up by tag. Read has to run first: it collects the language names from the file names, then
 * passes each table through readTable and ReadFile. A lookup goes from the tag to a position in
 * the list, and from there to the text.
 */
#include "Phrases.h"

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/SourceLines.h"
#include "engine/base/Wildcard.h"

namespace {

struct Row {
  std::vector<std::string> cells{""};
  int line = 0;
};

// Reads a table with comma-separated cells. Cells may be quoted; a doubled quote stands for a single one.
std::vector<Row> readTable(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw SourceError(path, 0, "cannot be opened");
  std::vector<Row> rows;
  for (std::string line; std::getline(in, line);) {
    // Blank lines become rows too, so the row number equals the line number in the file. ReadFile
    // then rejects a blank line, because it has a single cell.
    Row row{{""}, int(rows.size()) + 1};
    bool quoted = false;
    for (size_t i = 0; i < line.size(); i++) {
      // Inside quotes, "say ""hi""" becomes say "hi". This test must come before the next one,
      // which would take the first of the two quotes as the closing one.
      if (line[i] == '"' && quoted && i + 1 < line.size() && line[i + 1] == '"')
        row.cells.back() += line[++i];
      else if (line[i] == '"')
        quoted = !quoted;
      else if (line[i] == ',' && !quoted)
        row.cells.emplace_back();
      else if (line[i] != '\r')
        row.cells.back() += line[i];
    }
    // Each line is parsed by itself, so a quoted cell cannot contain a line break.
    if (quoted) throw SourceError(path, row.line, "a quote is not closed");
    rows.push_back(std::move(row));
  }
  return rows;
}

}  // namespace

std::string Phrases::FileOf(const std::string& folder, const std::string& language) {
  return folder + "/" + (language == "english" ? "phrases" : language) + ".csv";
}

void Phrases::Read(const std::string& folder) {
  if (!std::filesystem::is_directory(folder)) throw SourceError(folder, 0, "is not a folder");
  for (auto& file : std::filesystem::directory_iterator(folder)) {
    const std::string name = file.path().stem();
    // The stem "phrases" stands for English, which is added by hand below.
    if (file.path().extension() == ".csv" && name != "phrases") m_languages.push_back(name);
  }
  // Directory order is unspecified, so sorting keeps the list the same on each machine. English
  // goes in afterwards to stay first.
  std::sort(m_languages.begin(), m_languages.end());
  m_languages.insert(m_languages.begin(), "english");
  for (auto& language : m_languages) {
    const bool english = language == "english";
    const std::vector<std::string> header =
        english ? std::vector<std::string>{"tag", "english", "note"} : std::vector<std::string>{"tag", "text"};
    m_words[language] = ReadFile(FileOf(folder, language), header);
  }
}

Phrases::Language Phrases::ReadFile(const std::string& path, const std::vector<std::string>& header) const {
  Language language;
  auto rows = readTable(path);
  if (rows.empty() || rows[0].cells != header) throw SourceError(path, 1, "the first line should name the columns");
  for (size_t i = 1; i < rows.size(); i++) {
    auto& [cells, line] = rows[i];
    if (cells.size() != header.size())
      throw SourceError(path, line, std::to_string(cells.size()) + " cells, not " + std::to_string(header.size()));
    // The index stores the position that the phrase gets from the push_back below, so the two must
    // stay in step.
    if (!language.index.emplace(cells[0], language.phrases.size()).second)
      throw SourceError(path, line, "\"" + cells[0] + "\" is defined twice");
    language.phrases.push_back({cells[0], cells[1], line});
  }
  return language;
}

const std::vector<Phrases::Phrase>& Phrases::GetAll(const std::string& language) const {
  return m_words.at(language).phrases;
}

// A translation counts as missing when its tag is absent; an empty text is returned as it is. A
// language that was not read makes at() throw. The pointer refers to the stored phrase.
const std::string* Phrases::Find(const std::string& tag, const std::string& language) const {
  for (auto& name : {language, std::string("english")}) {
    auto& words = m_words.at(name);
    auto entry = words.index.find(tag);
    if (entry != words.index.end()) return &words.phrases[entry->second].text;
  }
  return nullptr;
}

std::vector<std::string> Phrases::Matching(const std::string& pattern) const {
  std::vector<std::string> found;
  for (auto& phrase : GetAll("english"))
    if (matchesWildcard(phrase.tag, pattern)) found.push_back(phrase.tag);
  return found;
}
