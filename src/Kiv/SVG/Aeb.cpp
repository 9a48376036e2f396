/*
 * Checks once that all tables lie within the bytes, so GetTable can cut them out without further
 * bounds checks. The bytes are not copied and must outlive the Reader and its views.
 */
#include "Kiv/SVG/Aeb.h"

#include <algorithm>

namespace aeb {

Reader::Reader(std::string_view bytes) : m_bytes(bytes) {
  if (bytes.size() < sizeof m_header) return;
  std::memcpy(&m_header, bytes.data(), sizeof m_header);
  const AebHeader& h = m_header;
  const Table tables[] = {h.stringtable, h.markertable, h.layertable, h.sequencetable, h.frametable, h.entitytable};
  m_good = std::all_of(std::begin(tables), std::end(tables), [&](const Table& table) {
    // Subtracting cannot overflow as offset + size could: of 200 bytes, offset 150 leaves room for
    // 50.
    return table.size == 0 || (table.offset >= 0 && table.size > 0 && size_t(table.offset) <= bytes.size() &&
                               size_t(table.size) <= bytes.size() - size_t(table.offset));
  });
}

std::string_view Reader::GetTable(const Table& table) const {
  return m_good && table.size ? m_bytes.substr(size_t(table.offset), size_t(table.size)) : std::string_view();
}

std::string_view Reader::GetText(int32_t place) const {
  const std::string_view strings = GetTable(m_header.stringtable);
  if (place < 0 || size_t(place) >= strings.size()) return {};
  const std::string_view text = strings.substr(size_t(place));
  // Without a zero byte the text runs to the end of the table.
  return text.substr(0, text.find('\0'));
}

}  // namespace aeb
