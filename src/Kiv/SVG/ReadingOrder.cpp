/*
 * Settles right-to-left text in two stages with FriBidi. The constructor works once on the whole
 * text: it finds the types and levels of the letters and writes the joined forms back in place, so
 * indices into the text stay valid. Arrange then uses the stored types and levels for one line at
 * a time. Empty levels mean that there is nothing to reorder, and IsNeeded rests on that.
 */
#include "Kiv/SVG/ReadingOrder.h"

#include <algorithm>
#include <fribidi.h>
#include <numeric>

namespace {

bool runsFromRight(char16_t c) { return c >= 0x590 && c < 0x900; }

}  // namespace

ReadingOrder::ReadingOrder(std::u16string& text) {
  static_assert(sizeof(FriBidiCharType) == sizeof(uint32_t) && sizeof(FriBidiLevel) == sizeof(int8_t));
  if (std::none_of(text.begin(), text.end(), runsFromRight)) return;
  const auto length = FriBidiStrIndex(text.size());
  std::vector<FriBidiChar> letters(text.begin(), text.end());
  m_types.resize(text.size());
  m_levels.resize(text.size());
  fribidi_get_bidi_types(letters.data(), length, m_types.data());
  FriBidiParType direction = FRIBIDI_PAR_ON;
  // The neutral start value lets the text itself decide the direction, which comes back through
  // the pointer.
  if (!fribidi_get_par_embedding_levels_ex(m_types.data(), nullptr, length, &direction, m_levels.data()))
    m_levels.clear();  // no memory
  if (m_levels.empty()) return;
  m_direction = direction;

  std::vector<FriBidiArabicProp> joining(text.size());
  fribidi_get_joining_types(letters.data(), length, joining.data());
  fribidi_join_arabic(m_types.data(), length, m_levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, m_levels.data(), length, joining.data(), letters.data());
  // Shaping keeps the number of letters, so each one goes back to its own place.
  std::transform(letters.begin(), letters.end(), text.begin(), [](FriBidiChar c) { return char16_t(c); });
}

// Call it only when IsNeeded() holds, with begin <= end <= the length of the text. The result is
// overwritten by the next call.
const std::vector<int>& ReadingOrder::Arrange(size_t begin, size_t end) {
  m_order.resize(m_levels.size());
  std::iota(m_order.begin(), m_order.end(), 0);
  std::vector<FriBidiLevel> levels = m_levels;  // the end of a line changes them
  [[maybe_unused]] const FriBidiLevel highest =
      fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, m_types.data(), FriBidiStrIndex(end - begin), FriBidiStrIndex(begin),
                           FriBidiParType(m_direction), levels.data(), nullptr, m_order.data());
  // The map covers the whole text, but only the places of this line were reordered; the numbers in
  // it still count from the start of the text.
  m_order = {m_order.begin() + std::ptrdiff_t(begin), m_order.begin() + std::ptrdiff_t(end)};
  return m_order;
}
