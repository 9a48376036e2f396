/*
 * Reads named colours from source lines and stores one per season for each name. Every line adds
 * to the names and to each season's list together, so their positions agree.
 */
#include "engine/base/Palette.h"

#include <charconv>

#include "engine/base/SourceLines.h"

bool readHexColour(std::string_view text, Colour& colour) {
  if (text.starts_with('#')) text.remove_prefix(1);
  if (text.size() != 6 && text.size() != 8) return false;
  unsigned value = 0;
  auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value, 16);
  if (error != std::errc() || end != text.data() + text.size()) return false;
  // Six digits get an opaque alpha: ff8000 becomes ff8000ff.
  if (text.size() == 6) value = value << 8 | 255;
  const auto part = [value](int shift) { return float(value >> shift & 255) / 255; };
  colour = {part(24), part(16), part(8), part(0)};
  return true;
}

void Palette::Load(const std::string& path) {
  for (const SourceLine& line : readSourceFile(path)) {
    const auto& hex = line.arguments;
    if (hex.size() != 1 && hex.size() != 2 && hex.size() != 4)
      throw SourceError(line, line.word + " needs 1, 2 or 4 colours");
    const float glow = line.KeyNumber("glow", 0);
    // Load does not clear the index, so a name from an earlier file counts as a duplicate too.
    if (!m_index.emplace(line.word, Count()).second) throw SourceError(line, line.word + " is defined twice");
    m_names.push_back(line.word);
    constexpr size_t kWinter = 3;
    for (size_t season = 0; season < kSeasons; season++) {
      size_t which = 0;
      // A single colour serves all seasons; of two, the second is for winter only.
      if (hex.size() == 4) which = season;
      if (hex.size() == 2 && season == kWinter) which = 1;
      Colour colour;
      if (!readHexColour(hex[which], colour)) throw SourceError(line, "\"" + hex[which] + "\" is not a colour");
      // The alpha channel carries the glow, so an alpha given in the hex digits has no effect
      // here.
      colour.a = glow;
      m_colours[season].push_back(colour);
    }
  }
}

int Palette::Find(std::string_view name) const {
  const auto found = m_index.find(std::string(name));
  return found == m_index.end() ? -1 : found->second;
}
