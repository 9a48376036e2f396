#pragma once
#include <cstdint>
#include <string>
#include <vector>

// Scripts that run from right to left: joins their letters and tells in which order those of a line stand. Text that
// has none of them is left alone and costs nothing.
class ReadingOrder {
 public:
  // Joins the letters of `text` where its script does so. A letter that went into another one becomes kNoLetter.
  explicit ReadingOrder(std::u16string& text);
  static constexpr char16_t kNoLetter = 0xFEFF;

  bool IsNeeded() const { return !m_levels.empty(); }
  // For each place in the line from left to right: which unit of the text stands there.
  const std::vector<int>& Arrange(size_t begin, size_t end);

 private:
  std::vector<uint32_t> m_types;
  std::vector<int8_t> m_levels;
  uint32_t m_direction = 0;
  std::vector<int> m_order;
};
