#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

inline constexpr char16_t kNoBreakSpace = u'\u00A0';
inline bool isSpace(char16_t c) { return c == u' ' || c == kNoBreakSpace; }

// Shapes and reorders bidirectional text. Right-to-left scripts get their joined forms, and each line is reordered once
// the line breaks are known. One object is reused for many texts and keeps its buffers.
class BidiText {
 public:
  void SetText(std::string_view utf8);
  // The characters in logical order. A ligature counts as one character.
  const std::u16string& GetCharacters() const { return m_characters; }

  bool IsBidirectional() const { return !m_levels.empty(); }  // true when the text has right-to-left characters
  bool IsRightToLeft() const;  // true when most of its words are, so that lines begin at the right
  // The character indices of a line in visual order, left to right. Valid until the next call.
  std::span<const int> GetVisualOrder(size_t begin, size_t end);
  // The whole text in visual order, for callers that break lines only at line feeds.
  std::u16string GetVisualText();

 private:
  void ResolveLevels(const std::vector<uint32_t>& codes);
  void ShapeArabic(std::vector<uint32_t> codes);

  std::u16string m_characters;
  // The bidirectional type and embedding level of each character, when the text has right-to-left characters.
  std::vector<uint32_t> m_types;
  std::vector<int8_t> m_levels;
  uint32_t m_direction = 0;
  std::vector<int> m_order;
};
