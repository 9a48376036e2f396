#pragma once
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Kiv/SVG/Four.h"
#include "core/framework/OrderedMap.h"
#include "engine/drawing/GlyphSheet.h"
#include "engine/drawing/Material.h"

enum FontLayerType { FontLayerType_Fill, FontLayerType_Stroke, FontLayerType_Shadow };

// One set of letters: their bodies, their outlines or their shadows.
class FontLayer {
 public:
  explicit FontLayer(FontLayerType type) : m_Type(type) {}
  // False, and the layer stays empty, when the description has no letters.
  bool Parse(const pugi::xml_node& root, const std::string& name);

  FontLayerType GetLayerType() const { return m_Type; }
  const GlyphSheet& GetSheet() const { return m_sheet; }
  // Missing letters look like "%"; null when that is missing, too.
  const GlyphSheet::Glyph* FindEntry(char16_t character, int fontIndex = 0) const {
    return m_sheet.Find(character, fontIndex);
  }
  // A letter ready for setting: from the pen, in the layer's own units.
  struct Letter {
    Four place;    // left, top, right, bottom
    Four picture;  // its lower left and upper right corner on the font's picture
    float width;   // by which the pen moves on
    int pictureIndex;
  };
  // The same letters as FindEntry gives, for those who look up many.
  struct Letters {
    std::span<const uint16_t> numbers;  // by character: the number of its letter, from 1
    uint16_t missing;
    const Letter* letters;
    const Letter* Find(char16_t character) const {
      const uint16_t number = character < numbers.size() ? numbers[character] : missing;
      return number ? &letters[number - 1] : nullptr;
    }
  };
  Letters GetLetters() const { return {m_numbers, m_missing, m_letters.data()}; }
  int GetFontSize() const;  // the height of "/", in the layer's own units; 0 for an empty layer
  // For a letter's bitmapIndex; null for an index that the layer does not have.
  const std::shared_ptr<Material>& GetFontTexture(int bitmapIndex) const;

 private:
  void PrepareLetters();
  FontLayerType m_Type;
  GlyphSheet m_sheet;
  std::vector<Letter> m_letters;
  std::vector<uint16_t> m_numbers;
  uint16_t m_missing = 0;
  std::vector<std::shared_ptr<Material>> m_Textures;
};

// Letters in several layers that are drawn over each other.
class FontResource {
 public:
  static inline bool FORCE_ALPHA_FONT_RENDERING = true;  // letters are masks

  bool Load(const std::string& path);
  void UnLoad() { m_Layers.clear(); }
  void DropLayer(int index) { m_Layers.erase(m_Layers.begin() + index); }

  int NumLayers() const { return int(m_Layers.size()); }
  const FontLayer& GetLayer(int index) const { return m_Layers[size_t(index)]; }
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
  FontManager() { s_this = this; }
  ~FontManager() {
    if (s_this == this) s_this = nullptr;
  }
  static FontManager* Instance() { return s_this; }  // null before the menus start

  FontResource* LoadFont(const std::string& name);  // null when there is no font at all
  FontResource* GetFont(std::string_view name) const;

 private:
  OrderedMap<std::unique_ptr<FontResource>> m_Fonts;
  static inline FontManager* s_this = nullptr;
};
