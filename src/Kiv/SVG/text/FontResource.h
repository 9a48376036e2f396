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

// One set of letters: their bodies, their outlines or their shadows. A font index is a part of the set, such as the
// letters of another script.
class FontLayer {
 public:
  explicit FontLayer(FontLayerType type = FontLayerType_Fill) : m_Type(type) {}
  FontLayer(FontLayer&&) = default;  // no copies: the entries point into the sheet
  FontLayer& operator=(FontLayer&&) = default;
  // False, and the layer stays empty, when the description has no letters.
  bool Parse(const pugi::xml_node& root, const std::string& name);

  FontLayerType GetLayerType() const { return m_Type; }
  void SetLayerType(FontLayerType type) { m_Type = type; }
  // No font asks for a second pass.
  int GetNumPasses() const { return m_FontIndexPass2 < 0 ? 1 : 2; }
  int GetFontIndex(int pass) const { return pass == 0 ? m_FontIndexPass1 : m_FontIndexPass2; }

  // ---- letters ----
  // Missing letters look like "%"; null when that is missing, too.
  const FontEntry* FindEntry(char16_t character, int fontIndex = 0) const;
  // The same letters as FindEntry gives for font index 0, for those who look up many.
  struct Letters {
    std::span<const uint16_t> numbers;  // by character: the number of its letter, from 1
    uint16_t missing;
    const FontEntry* entries;
    const FontEntry* Find(char16_t character) const {
      const size_t number = character < numbers.size() ? numbers[character] : missing;
      return number ? &entries[number - 1] : nullptr;
    }
  };
  Letters GetLetters() const { return {m_numbers, m_missing, m_mFontEntries.data()}; }
  int GetTextureCount() const { return int(m_Textures.size()); }
  // For a letter's bitmap index; null for an index that the layer does not have.
  const std::shared_ptr<Material>& GetFontTexture(int bitmapIndex) const;

  // ---- measures, in the layer's own units; 0 for what it does not have ----
  int GetFontSize() const { return m_fontSize; }  // the height of "/"
  float GetCharWidth(char16_t character, int fontIndex = 0) const;
  float GetCharHeight(char16_t character, int fontIndex = 0) const;
  float GetSpaceWidth(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_SpaceW; }
  // Of the widest letter or digit, and of the widest digit.
  float GetFixedWidth(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_FixedW; }
  float GetNumberFixedWidth(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_NumberFixedW; }
  float GetLineHeight(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_LineH; }
  // How far letters reach to the left of the pen, and above it; 0 at most.
  float GetSideLine(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_SideLine; }
  float GetBaseLine(int fontIndex = 0) const { return m_sheet.GetMeasures(fontIndex).m_BaseLine; }

 private:
  static constexpr int m_FontIndexPass1 = 0, m_FontIndexPass2 = -1;
  void PrepareLetters();

  FontLayerType m_Type;
  GlyphSheet m_sheet;
  std::vector<FontEntry> m_mFontEntries;  // in the order of the sheet's glyphs
  std::vector<uint16_t> m_numbers;
  uint16_t m_missing = 0;
  int m_fontSize = 0;
  std::vector<std::shared_ptr<Material>> m_Textures;
};

// Letters in several layers that are drawn over each other.
class FontResource {
 public:
  static inline bool FORCE_ALPHA_FONT_RENDERING = true;  // letters are masks

  bool Load(const std::string& path);
  void Clear() { m_Layers.clear(); }
  void UnLoad() { Clear(); }
  void DropLayer(int index) { m_Layers.erase(m_Layers.begin() + index); }

  int NumLayers() const { return int(m_Layers.size()); }
  const FontLayer& GetLayer(int index) const;
  float GetFontScaling() const { return m_FontScaling; }
  float GetFontSpacing() const { return m_FontSpacing; }  // share of a letter's width by which the pen moves on
  float GetLineSpacing() const { return m_LineSpacing; }  // share of a letter's height

 private:
  void AddLayer(FontLayerType type, const pugi::xml_node& root, const std::string& name);
  std::string m_Name;
  float m_FontScaling = 1, m_FontSpacing = .95f, m_LineSpacing = 1.3f;
  std::vector<FontLayer> m_Layers;
};

// All fonts by name. The first one that was loaded stands in for those that are missing.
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
