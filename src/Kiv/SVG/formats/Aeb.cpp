/*
 * Checks the ranges of a file's tables once, when the reader is made, and then hands out views of
 * them and UTF-8 strings; one bad range makes them all empty.
 */
#include "Kiv/SVG/formats/Aeb.h"

#include <algorithm>

#include "engine/files/Codecs.h"

namespace Aeb {
namespace {

std::string latin1ToUtf8(std::string_view text) {
  std::u16string letters;
  // Without the cast to an unsigned byte, a signed char 0xE9 would become U+FFE9 instead of
  // U+00E9.
  for (const char letter : text) letters += char16_t(uint8_t(letter));
  return toUtf8(letters);
}

}  // namespace

Reader::Reader(std::string_view bytes) : m_bytes(bytes) {
  if (bytes.size() < sizeof m_header) return;
  std::memcpy(&m_header, bytes.data(), sizeof m_header);
  const AebHeader& h = m_header;
  const Table tables[] = {h.stringtable, h.markertable, h.layertable, h.sequencetable, h.frametable, h.entitytable};
  m_good = std::all_of(std::begin(tables), std::end(tables), [&](const Table& table) {
    // Subtracting cannot wrap, because the offset was checked first. In a file of 200 bytes,
    // offset 150 passes with size 50 and fails with 51.
    return table.size == 0 || (table.offset >= 0 && table.size > 0 && size_t(table.offset) <= bytes.size() &&
                               size_t(table.size) <= bytes.size() - size_t(table.offset));
  });
}

std::string_view Reader::GetTable(const Table& table) const {
  return m_good && table.size ? m_bytes.substr(size_t(table.offset), size_t(table.size)) : std::string_view();
}

StringTable::StringTable(const Reader& file)
    : m_bytes(file.GetTable(file.GetHeader().stringtable)), m_isAscii(isAscii(m_bytes)) {}

std::string_view StringTable::Get(int32_t startIndex) const {
  if (startIndex < 0 || size_t(startIndex) >= m_bytes.size()) return {};
  const std::string_view text = m_bytes.c_str() + startIndex;  // the last string may lack its zero byte
  if (m_isAscii || isAscii(text)) return text;
  // Map nodes never move, so views returned earlier survive later insertions.
  return m_converted.try_emplace(startIndex, latin1ToUtf8(text)).first->second;
}

}  // namespace Aeb
