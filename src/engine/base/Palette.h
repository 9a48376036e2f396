#pragma once
#include <array>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/Maths.h"

// The world's named colours, one row per season. Vertices store a palette index, so one mesh serves all seasons and a
// season change only selects another row of a small texture.
class Palette {
 public:
  static constexpr int kSeasons = 4;  // spring, summer, autumn, winter

  // Reads a source: NAME colour [winter], or NAME spring summer autumn winter, and glow=0..1. Throws SourceError.
  void Load(const std::string& path);

  int Count() const { return int(m_names.size()); }
  int Find(std::string_view name) const;  // -1: no such colour
  const std::string& Name(int index) const { return m_names[size_t(index)]; }
  // Returns a gamma-space colour whose alpha is its emissive strength.
  const Colour& Get(int season, int index) const { return m_colours[size_t(season)][size_t(index)]; }

 private:
  std::vector<std::string> m_names;
  std::array<std::vector<Colour>, kSeasons> m_colours;
  std::unordered_map<std::string, int> m_index;
};

// Reads RRGGBB or RRGGBBAA, with or without a leading '#'. Returns false for anything else.
bool readHexColour(std::string_view text, Colour& colour);
