/*
 * Parses indented or one-line text sources into a tree of SourceLine values and offers typed
 * lookups on them. BlockReader moves a single cursor through the text: Block collects statements,
 * and Statement calls Block again when it meets an opening brace. Line breaks end a statement, so
 * MoreOnLine both skips blanks and counts lines. Each failure becomes a SourceError that carries
 * the file and line.
 */
#include "engine/base/SourceLines.h"

#include <charconv>
#include <fstream>
#include <iterator>

#include "engine/base/Text.h"

// Searches in source order, so the first of two equal keys wins.
const std::string* SourceLine::Find(std::string_view key) const {
  for (auto& [name, value] : keys)
    if (name == key) return &value;
  return nullptr;
}

std::string SourceLine::Get(std::string_view key, const std::string& otherwise) const {
  auto value = Find(key);
  return value ? *value : otherwise;
}

const std::string& SourceLine::Argument(size_t index, std::string_view meaning) const {
  if (index >= arguments.size()) throw SourceError(*this, word + " needs " + std::string(meaning));
  return arguments[index];
}

static float toNumber(const SourceLine& line, std::string_view text, std::string_view meaning) {
  // std::from_chars accepts no leading plus, so "+5" is read from the 5. A lone "+" is left in
  // place and fails as a non-number.
  const char* first = text.data() + (text.size() > 1 && text[0] == '+');
  const char* last = text.data() + text.size();
  float value = 0;
  auto [end, error] = std::from_chars(first, last, value);
  // The whole text must be consumed; "12px" stops at the p and throws.
  if (error != std::errc() || end != last)
    throw SourceError(line, std::string(meaning) + " should be a number, not \"" + std::string(text) + "\"");
  return value;
}

float SourceLine::Number(size_t index, std::string_view meaning) const {
  return toNumber(*this, Argument(index, meaning), meaning);
}

float SourceLine::KeyNumber(std::string_view key, float otherwise, size_t part) const {
  const std::string* value = Find(key);
  if (!value) return otherwise;
  const std::vector<std::string_view> parts = split(*value, ',');
  // Only a part beyond the end of the list gives `otherwise`. In "1,,3" part 1 exists but is
  // empty, so it throws, while part 3 falls back.
  return part < parts.size() ? toNumber(*this, parts[part], key) : otherwise;
}

SourceError::SourceError(const std::string& file, int line, const std::string& what)
    : std::runtime_error(file + (line ? ":" + std::to_string(line) : "") + ": " + what) {}

namespace {

constexpr int kMaxBlockDepth = 64;

class BlockReader {
 public:
  BlockReader(std::string_view text, const std::string& file) : m_text(text), m_file(file) {
    // Skips a UTF-8 byte order mark, which would otherwise become part of the first word.
    if (m_text.starts_with("\xEF\xBB\xBF")) m_at = 3;
  }

  // `openedAt` is the line of the opening brace, or 0 for the top level, which ends with the text
  // instead of a brace. The top level counts as one of the kMaxBlockDepth levels, and the limit
  // bounds the recursion through Statement.
  std::vector<SourceLine> Block(int openedAt) {
    if (++m_depth > kMaxBlockDepth) throw SourceError(m_file, m_line, "blocks are nested too deeply");
    std::vector<SourceLine> lines;
    while (m_at < m_text.size()) {
      if (!MoreOnLine()) continue;
      if (IsBrace('}')) {
        if (!openedAt) throw SourceError(m_file, m_line, "unmatched closing brace");
        m_at++;
        m_depth--;
        return lines;
      }
      lines.push_back(Statement());
    }
    if (openedAt) throw SourceError(m_file, openedAt, "the brace opened here is never closed");
    return lines;
  }

 private:
  static bool IsBlank(char c) { return c == ' ' || c == '\t' || c == '\r' || c == '\n'; }

  // Skips spaces and comments. At the end of the line it consumes the line break and returns false.
  bool MoreOnLine() {
    while (m_at < m_text.size()) {
      const char c = m_text[m_at];
      if (c == '\n') {
        m_at++;
        m_line++;
        return false;
      }
      // This is reached only between words, so the # in colour=#ff0000 stays in its word, while a
      // # after a blank starts a comment.
      if (c == '#')
        m_at = std::min(m_text.find('\n', m_at), m_text.size());
      else if (IsBlank(c))
        m_at++;
      else
        return true;
    }
    return false;
  }

  // Reads the next word without its quotes. `equals` receives the position of an unquoted "=".
  std::string Word(size_t& equals) {
    std::string out;
    equals = std::string::npos;
    // The loop goes on past the end of the text while a quote is open, so that the check below can
    // report it.
    for (bool quoted = false; m_at < m_text.size() || quoted; m_at++) {
      if (quoted && (m_at >= m_text.size() || m_text[m_at] == '\n'))
        throw SourceError(m_file, m_line, "a quote is not closed");
      const char c = m_text[m_at];
      if (!quoted && IsBlank(c)) break;
      if (c == '"') {
        quoted = !quoted;
        continue;
      }
      // The position refers to `out`, where quotes are already removed. Only the first one counts:
      // a=b=c gives the key a and the value b=c.
      if (c == '=' && !quoted && equals == std::string::npos) equals = out.size();
      out += c;
    }
    return out;
  }

  // A brace is a token only when it stands alone; otherwise it is part of a word.
  bool IsBrace(char which) const {
    return m_text[m_at] == which && (m_at + 1 == m_text.size() || IsBlank(m_text[m_at + 1]));
  }

  SourceLine Statement() {
    SourceLine line;
    line.file = m_file;
    line.number = m_line;
    while (MoreOnLine()) {
      // The brace is left for the enclosing Block to consume, which lets a block and its last
      // statement share a line.
      if (IsBrace('}')) return line;
      if (IsBrace('{')) {
        const int opened = m_line;
        m_at++;
        line.hasBody = true;
        line.body = Block(opened);
        return line;
      }
      const bool plain = m_text[m_at] != '"';
      size_t equals;
      std::string word = Word(equals);
      // Guards come before the word and are unquoted; a quoted "@name" becomes the word itself.
      if (plain && line.word.empty() && word[0] == '@')
        line.guards.push_back(word.substr(1));
      else if (line.word.empty())
        line.word = word;
      else if (equals != std::string::npos && equals > 0)
        line.keys.push_back({word.substr(0, equals), word.substr(equals + 1)});
      else
        line.arguments.push_back(word);
    }
    return line;
  }

  std::string_view m_text;
  // Refers to the caller's string, as m_text does, so both must outlive the reader.
  const std::string& m_file;
  size_t m_at = 0;
  int m_line = 1;
  int m_depth = 0;
};

}  // namespace

std::vector<SourceLine> readSourceFile(const std::string& path) {
  std::ifstream in(path, std::ios::binary);
  if (!in) throw SourceError(path, 0, "cannot be opened");
  const std::string text(std::istreambuf_iterator<char>(in), {});
  return readSourceText(text, path);
}

std::vector<SourceLine> readSourceText(std::string_view text, const std::string& file) {
  return BlockReader(text, file).Block(0);
}
