#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// Shapes and reorders bidirectional text. Right-to-left scripts get their joined forms, and each line is reordered once
// the line breaks are known. One object is reused for many texts and keeps its buffers.
class ReadingOrder {
 public:
  void Read(std::string_view utf8);
  // The characters in logical order. A ligature counts as one character.
  const std::u16string& GetLetters() const { return m_letters; }

  bool IsNeeded() const { return !m_levels.empty(); }  // true when the text has right-to-left characters
  bool IsRightToLeft() const;  // true when most of its words are, so that lines begin at the right
  // The character indices of a line in visual order, left to right. Valid until the next call.
  std::span<const int> Arrange(size_t begin, size_t end);
  // The whole text in visual order, for callers that break lines only at line feeds.
  std::u16string GetAsSeen();

 private:
  void FindLevels(const std::vector<uint32_t>& codes);
  void Join(std::vector<uint32_t> codes);

  std::u16string m_letters;
  // The bidirectional type and embedding level of each character, when the text has right-to-left characters.
  std::vector<uint32_t> m_types;
  std::vector<int8_t> m_levels;
  uint32_t m_direction = 0;
  std::vector<int> m_order;
};
