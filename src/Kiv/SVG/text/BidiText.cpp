/*
 * Prepares text of mixed writing directions for drawing from left to right, using FriBidi. SetText
 * stores the characters, resolves their embedding levels and replaces Arabic letters by their
 * joined forms; GetVisualOrder then reorders one line at a time from that state. Empty levels mark
 * text that needs no reordering, whose indices are returned in their logical order.
 */
#include "Kiv/SVG/text/BidiText.h"

#include <algorithm>
#include <fribidi.h>
#include <numeric>

#include "engine/files/Codecs.h"

namespace {

static_assert(sizeof(FriBidiCharType) == sizeof(uint32_t) && sizeof(FriBidiLevel) == sizeof(int8_t));

bool isRightToLeft(char16_t c) { return c >= 0x590 && c < 0x900; }

// The direction of the majority of words. The first letter is unreliable, since a sentence may begin with a name.
FriBidiParType majorityDirection(const std::vector<FriBidiCharType>& types) {
  int lead = 0;  // right-to-left words minus left-to-right words
  bool isInWord = false;
  for (const FriBidiCharType type : types) {
    const bool isLetter = FRIBIDI_IS_LETTER(type);
    if (isLetter && !isInWord) lead += FRIBIDI_IS_RTL(type) ? 1 : -1;
    // Only a space ends a word, so "abc-def" counts once. Digits do not start one.
    isInWord = isLetter || (isInWord && !FRIBIDI_IS_SPACE(type));
  }
  // A tie goes to right-to-left: two words of each kind leave the lead at 0.
  return lead >= 0 ? FRIBIDI_PAR_RTL : FRIBIDI_PAR_LTR;
}

}  // namespace

void BidiText::SetText(std::string_view utf8) {
  toUtf16(utf8, m_characters);
  m_levels.clear();
  // A character beyond ASCII takes more UTF-8 bytes than UTF-16 units, for example 2 against 1 for
  // an accented e, so equal sizes mean plain ASCII.
  const bool isAscii = m_characters.size() == utf8.size();
  if (isAscii || std::none_of(m_characters.begin(), m_characters.end(), isRightToLeft)) return;
  // Widens each UTF-16 unit to one code, so that indices into the codes, types and levels match
  // those of m_characters.
  std::vector<FriBidiChar> codes(m_characters.begin(), m_characters.end());
  ResolveLevels(codes);
  if (IsBidirectional()) ShapeArabic(std::move(codes));
}

bool BidiText::IsRightToLeft() const { return IsBidirectional() && FRIBIDI_IS_RTL(m_direction); }

void BidiText::ResolveLevels(const std::vector<uint32_t>& codes) {
  const auto length = FriBidiStrIndex(codes.size());
  m_types.resize(codes.size());
  m_levels.resize(codes.size());
  std::vector<FriBidiBracketType> brackets(codes.size());
  fribidi_get_bidi_types(codes.data(), length, m_types.data());
  fribidi_get_bracket_types(codes.data(), length, m_types.data(), brackets.data());
  // A line feed ends a line, but the text keeps its direction.
  std::replace(m_types.begin(), m_types.end(), FriBidiCharType(FRIBIDI_TYPE_BS), FriBidiCharType(FRIBIDI_TYPE_SS));
  m_direction = majorityDirection(m_types);
  if (!fribidi_get_par_embedding_levels_ex(m_types.data(), brackets.data(), length, &m_direction, m_levels.data()))
    m_levels.clear();  // FriBidi ran out of memory
}

void BidiText::ShapeArabic(std::vector<uint32_t> codes) {
  const auto length = FriBidiStrIndex(codes.size());
  std::vector<FriBidiArabicProp> joining(codes.size());
  fribidi_get_joining_types(codes.data(), length, joining.data());
  fribidi_join_arabic(m_types.data(), length, m_levels.data(), joining.data());
  fribidi_shape(FRIBIDI_FLAGS_DEFAULT | FRIBIDI_FLAGS_ARABIC, m_levels.data(), length, joining.data(), codes.data());

  m_characters.clear();
  for (size_t i = 0; i < codes.size(); i++) {
    if (codes[i] == FRIBIDI_CHAR_FILL) continue;  // merged into a ligature
    // Types and levels are compacted in place along with the characters. The write index never
    // passes i, so no value is overwritten before it is read; the leftover tail is not used.
    m_types[m_characters.size()] = m_types[i];
    m_levels[m_characters.size()] = m_levels[i];
    m_characters += char16_t(codes[i]);
  }
}

std::span<const int> BidiText::GetVisualOrder(size_t begin, size_t end) {
  m_order.resize(m_characters.size());
  const std::span line = std::span(m_order).subspan(begin, end - begin);
  std::iota(line.begin(), line.end(), int(begin));
  if (!IsBidirectional()) return line;
  // FriBidi permutes the indices within m_order itself: a purely right-to-left line from 5 to 8
  // turns 5, 6, 7 into 7, 6, 5.
  [[maybe_unused]] const FriBidiLevel highest =
      fribidi_reorder_line(FRIBIDI_FLAGS_DEFAULT, m_types.data(), FriBidiStrIndex(line.size()), FriBidiStrIndex(begin),
                           m_direction, m_levels.data(), nullptr, m_order.data());
  return line;
}

std::u16string BidiText::GetVisualText() {
  std::u16string visual = m_characters;
  // The inner loop leaves `at` on the line feed and the outer step skips it, so the feed keeps its
  // place. In "ab\ncd" the lines start at 0 and 3.
  for (size_t at = 0; at < visual.size(); at++)
    for (const int character : GetVisualOrder(at, std::min(m_characters.find(u'\n', at), visual.size())))
      visual[at++] = m_characters[size_t(character)];
  return visual;
}
