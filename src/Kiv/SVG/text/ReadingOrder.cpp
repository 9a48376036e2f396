/*
 * Decodes UTF-8, joins Arabic letters and computes visual orders with FriBidi. Read must come
 * first: it fills the letters and, for text with right-to-left characters, a type and a level
 * under the same index as each letter. Arrange then orders one line from that state, and GetAsSeen
 * does so line by line for the whole text. Empty levels mean that the logical order is used as it
 * is.
 */
#include "Kiv/SVG/text/ReadingOrder.h"

#include <algorithm>
#include <fribidi.h>
#include <numeric>

#include "engine/files/Codecs.h"

namespace {

static_assert(sizeof(FriBidiCharType) == sizeof(uint32_t) && sizeof(FriBidiLevel) == sizeof(int8_t));

bool runsFromRight(char16_t c) { return c >= 0x590 && c < 0x900; }

// The direction of the majority of words. The first letter is unreliable, since a sentence may begin with a name.
FriBidiParType directionOf(const std::vector<FriBidiCharType>& types) {
  int lead = 0;  // how far the right-to-left words are in the lead
  bool isInWord = false;
  for (const FriBidiCharType type : types) {
    const bool isLetter = FRIBIDI_IS_LETTER(type);
    if (isLetter && !isInWord) lead += FRIBIDI_IS_RTL(type) ? 1 : -1;
    // Only a space ends a word, so digits or hyphens inside it do not make it count twice.
    isInWord = isLetter || (isInWord && !FRIBIDI_IS_SPACE(type));
  }
  // A tie counts as right-to-left: one Arabic and one Latin word leave the lead at 0.
  return lead >= 0 ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

}  // namespace

void ReadingOrder::Read(std::string_view utf8) {
  toUtf16(utf8, m_letters);
  m_levels.clear();
  // Beyond ASCII, a character takes more bytes in UTF-8 than units in UTF-16, so equal sizes mean
  // ASCII.
  const bool isAscii = m_letters.size() == utf8.size();
  if (isAscii || std::none_of(m_letters.begin(), m_letters.end(), runsFromRight)) return;
  std::vector<FriBidiChar> codes(m_letters.begin(), m_letters.end());
  FindLevels(codes);
  if (IsNeeded()) Join(std::move(codes));
}

bool ReadingOrder::IsRightToLeft() const { return IsNeeded() && FRIBIDI_IS_RTL(m_direction); }

void ReadingOrder::FindLevels(const std::vector<uint32_t>& codes) {
  const auto length = FriBidiStrIndex(codes.size());
  m_types.resize(codes.size());
  m_levels.resize(codes.size());
  std::vector<FriBidiBracketType> brackets(codes.size());
  fribidi_get_bidi_types(codes.data(), length, m_types.data());
  fribidi_get_bracket_types(codes.data(), length, m_types.data(), brackets.data());
  // A line feed ends a line, but the text keeps its direction.
  std::replace(m_types.begin(), m_types.end(), FriBidiCharType(FRIBIDI_TYPE_BS), FriBidiCharType(FRIBIDI_TYPE_SS));
  m_direction = directionOf(m_types);
  if (!fribidi_get_par_embedding_levels_ex(m_types.data(), brackets.data(), length, &m_direction, m_levels.data()))
    m_levels.clear();  // FriBidi ran out of memory
}

void ReadingOrder::Join(std::vector<uint32_t> codes) {
  const auto length = FriBidiStrIndex(codes.size());
  std::vector<FriBidiArabicProp> joining(codes.size());
  // Each call prepares the joining data that the next one reads, so their order matters.
  fribidi_get_joining_types(codes.data(), length, joining.data());
  fribidi_join_arabic(m_types.data(), length, m_levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, m_levels.data(), length, joining.data(), codes.data());

  m_letters.clear();
  for (size_t i = 0; i < codes.size(); i++) {
    if (codes[i] == FRIBIDI_CHAR_FILL) continue;  // merged into a ligature
    // Compacts in place: the write index never passes i, so no unread entry is overwritten.
    m_types[m_letters.size()] = m_types[i];
    m_levels[m_letters.size()] = m_levels[i];
    m_letters += char16_t(codes[i]);
  }
}

std::span<const int> ReadingOrder::Arrange(size_t begin, size_t end) {
  // FriBidi addresses the map by position in the text, so it spans all letters though only this
  // line is filled.
  m_order.resize(m_letters.size());
  const std::span line = std::span(m_order).subspan(begin, end - begin);
  std::iota(line.begin(), line.end(), int(begin));
  if (!IsNeeded()) return line;
  [[maybe_unused]] const FriBidiLevel highest =
      fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, m_types.data(), FriBidiStrIndex(line.size()), FriBidiStrIndex(begin),
                           m_direction, m_levels.data(), nullptr, m_order.data());
  return line;
}

std::u16string ReadingOrder::GetAsSeen() {
  std::u16string seen = m_letters;
  // The inner loop leaves place at the line feed, which keeps its position, and the outer
  // increment steps over it.
  for (size_t place = 0; place < seen.size(); place++)
    for (const int letter : Arrange(place, std::min(m_letters.find(u'\n', place), seen.size())))
      seen[place++] = m_letters[size_t(letter)];
  return seen;
}
