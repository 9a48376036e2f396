#pragma once
#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace pugi {
class xml_node;
}

class Texture;

// The glyph atlas of one font layer: each glyph's texture rectangle and metrics. Metrics are in font units; the line
// height is GetMetrics().m_LineH.
class GlyphSheet {
 public:
  struct Glyph {
    int m_Char = 0;                        // a UTF-16 code unit
    int16_t m_Width = 0, m_Height = 0;     // the width is the advance
    int16_t m_OffsetX = 0, m_OffsetY = 0;  // from the pen to the upper left corner
    int16_t m_SizeX = 0, m_SizeY = 0;      // as drawn
    int16_t m_FontIndex = 0;               // other scripts have their own indices
    int16_t m_BitmapIndex = 0;
    float m_U = -1, m_V = -1, m_DU = -1, m_DV = -1;  // UV rectangle, from the texture's upper left
  };

  // Loads the first fill layer of "Fonts/NAME", for plain text. Null if there is none.
  static std::shared_ptr<const GlyphSheet> LoadPlain(const std::string& font);

  // Parses an atlas description. `name` is its path without extension, which also names its textures. Returns false if
  // it has no glyphs. Glyphs without a texture, or beyond the limit, are skipped.
  bool Read(const pugi::xml_node& root, const std::string& name);

  bool Has(char16_t character, int fontIndex = 0) const { return FindInAny(character, fontIndex); }
  // Falls back to "%" for a missing glyph, and returns null if that is missing too.
  const Glyph* Find(char16_t character, int fontIndex = 0) const;
  const std::vector<Glyph>& GetGlyphs() const { return m_glyphs; }

  struct Metrics {
    float m_SpaceW = 0;
    float m_FixedW = 0, m_NumberFixedW = 0;  // of the widest letter or digit, and of the widest digit
    float m_LineH = 0;
    float m_SideLine = 0, m_BaseLine = 0;  // the lowest offsets, 0 at most
  };
  static constexpr int kFontIndices = 5;
  const Metrics& GetMetrics(int fontIndex = 0) const;  // zeros for an index that no sheet has

  size_t GetTextureCount() const { return m_textures.size(); }
  const std::shared_ptr<Texture>& GetTexture(size_t index) const { return m_textures[index]; }  // null if it is missing

 private:
  void AddGlyph(const Glyph& glyph, int64_t character, int maxGlyphs);
  void AddFont(const pugi::xml_node& font, int textures, int maxGlyphs);
  void AddDuplicates(const pugi::xml_node& duplicates, int maxGlyphs);
  const Glyph* FindExactly(char16_t character, int fontIndex) const;
  const Glyph* FindInAny(char16_t character, int fontIndex) const;
  Metrics ComputeMetrics(int fontIndex) const;

  static constexpr size_t kSlots = 16;  // of font indices
  std::vector<Glyph> m_glyphs;
  std::array<std::vector<uint16_t>, kSlots> m_numbers;  // by character: 1-based glyph index
  std::array<Metrics, kFontIndices> m_metrics;
  std::vector<std::shared_ptr<Texture>> m_textures;
  int m_BitmapIndexAdjust = 0;  // some atlases number their textures from 1
};
