#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Kiv/SVG/text/FontEntry.h"
#include "core/framework/OrderedMap.h"
#include "engine/drawing/materials/Material.h"
#include "engine/drawing/textures/GlyphSheet.h"

enum FontLayerType { FontLayerType_Fill, FontLayerType_Stroke, FontLayerType_Shadow };

// The glyphs of one layer of a font: the fill, the outline or the shadow. A font index selects a subset, such as
// another script.
class FontLayer {
 public:
  explicit FontLayer(FontLayerType type = FontLayerType_Fill) : m_Type(type) {}
  FontLayer(FontLayer&&) = default;  // no copies: the entries point into the sheet
  FontLayer& operator=(FontLayer&&) = default;
  // Returns false and leaves the layer empty when the description has no glyphs.
  bool Parse(const pugi::xml_node& root, const std::string& name);

  FontLayerType GetLayerType() const { return m_Type; }
  void SetLayerType(FontLayerType type) { m_Type = type; }
  // All fonts have a single pass.
  int GetNumPasses() const { return m_FontIndexPass2 < 0 ? 1 : 2; }
  int GetFontIndex(int pass) const { return pass == 0 ? m_FontIndexPass1 : m_FontIndexPass2; }

  // ---- glyphs ----
  bool HasGlyph(char16_t character) const { return m_sheet.Has(character); }
  // A missing glyph falls back to "%"; returns null when that is missing too.
  const FontEntry* FindEntry(char16_t character, int fontIndex = 0) const;
  // A lookup table with the same results as FindEntry for font index 0, for fast layout.
  struct GlyphTable {
    std::span<const uint16_t> numbers;  // for each character its glyph's number, from 1
    uint16_t missing;                   // the number of "%"
    const FontEntry* entries;
    const FontEntry* Find(char16_t character) const {
      const size_t number = character < numbers.size() ? numbers[character] : missing;
      return number ? &entries[number - 1] : nullptr;
    }
  };
  GlyphTable GetGlyphTable() const { return {m_glyphNumbers, m_missingGlyph, m_mFontEntries.data()}; }
  int GetTextureCount() const { return int(m_Textures.size()); }
  // The material for a glyph's bitmap index; null for an index that the layer does not have.
  const std::shared_ptr<Material>& GetFontTexture(int bitmapIndex) const;

  // ---- metrics, in layer units; 0 when missing ----
  int GetFontSize() const { return m_fontSize; }  // the height of "/"
  float GetCharWidth(char16_t character, int fontIndex = 0) const;
  float GetCharHeight(char16_t character, int fontIndex = 0) const;
  float GetSpaceWidth(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_SpaceW; }
  // The width of the widest letter or digit, and of the widest digit.
  float GetFixedWidth(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_FixedW; }
  float GetNumberFixedWidth(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_NumberFixedW; }
  float GetLineHeight(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_LineH; }
  // How far glyphs extend to the left of the pen and above it; never positive.
  float GetSideLine(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_SideLine; }
  float GetBaseLine(int fontIndex = 0) const { return m_sheet.GetMetrics(fontIndex).m_BaseLine; }

 private:
  static constexpr int m_FontIndexPass1 = 0, m_FontIndexPass2 = -1;
  void BuildGlyphTable();

  FontLayerType m_Type;
  GlyphSheet m_sheet;
  std::vector<FontEntry> m_mFontEntries;  // in the order of the sheet's glyphs
  std::vector<uint16_t> m_glyphNumbers;
  uint16_t m_missingGlyph = 0;
  int m_fontSize = 0;
  std::vector<std::shared_ptr<Material>> m_Textures;
};

// A font made of several glyph layers that are drawn over each other.
class FontResource {
 public:
  static inline bool FORCE_ALPHA_FONT_RENDERING = true;  // glyph textures are alpha masks

  bool Load(const std::string& path);
  void Clear() { m_Layers.clear(); }
  void UnLoad() { Clear(); }
  void DropLayer(int index) { m_Layers.erase(m_Layers.begin() + index); }

  int NumLayers() const { return int(m_Layers.size()); }
  const FontLayer& GetLayer(int index) const;
  float GetFontScaling() const { return m_FontScaling; }
  float GetFontSpacing() const { return m_FontSpacing; }  // the pen advance as a fraction of a glyph's width
  float GetLineSpacing() const { return m_LineSpacing; }  // multiplies the line height

 private:
  void AddLayer(FontLayerType type, const pugi::xml_node& root, const std::string& name);
  std::string m_Name;
  float m_FontScaling = 1, m_FontSpacing = .95f, m_LineSpacing = 1.3f;
  std::vector<FontLayer> m_Layers;
};

// All fonts by name. A missing font is replaced by the one that was loaded first.
class FontManager {
 public:
  FontManager() { m_this = this; }
  ~FontManager() {
    if (m_this == this) m_this = nullptr;
  }
  static FontManager* Instance() { return m_this; }  // null before the menus start

  FontResource* LoadFont(const std::string& name);  // null when there is no font at all
  FontResource* GetFont(std::string_view name) const;

 private:
  OrderedMap<std::unique_ptr<FontResource>> m_Fonts;
  static inline FontManager* m_this = nullptr;
};
