#pragma once
#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

// A text as the letters that show it. Scripts that run from right to left have theirs joined, and each line is put in
// order by itself once the lines are known. One object serves many texts in turn and keeps its memory.
class ReadingOrder {
 public:
  void Read(std::string_view utf8);
  // In the order in which they are written. Two that became one letter stand here once.
  const std::u16string& GetLetters() const { return m_letters; }

  bool IsNeeded() const { return !m_levels.empty(); }  // some letters run from the right
  // For each place in a line from left to right: which of the letters stands there. Good until the next call.
  std::span<const int> Arrange(size_t begin, size_t end);
  // All letters from left to right, for those whose lines end only at line feeds.
  std::u16string GetAsSeen();

 private:
  void FindLevels(const std::vector<uint32_t>& codes);
  void Join(std::vector<uint32_t> codes);

  std::u16string m_letters;
  // For each letter, while some run from the right: how it behaves, and how many changes of direction lie round it.
  std::vector<uint32_t> m_types;
  std::vector<int8_t> m_levels;
  uint32_t m_direction = 0;
  std::vector<int> m_order;
};
