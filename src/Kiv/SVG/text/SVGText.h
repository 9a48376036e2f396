#pragma once
#include <memory>
#include <string>
#include <vector>

#include "Kiv/SVG/Float4.h"
#include "Kiv/SVG/scene/SVGEntity.h"
#include "core/framework/config/EngineConfig.h"

class DictionaryResource;
class FontLayer;
class FontResource;
class GlyphSheet;
class Material;
class TRWSpriteRenderer;

enum SVGTextAlignmentHorz { SVGTextAlignmentHorz_Left, SVGTextAlignmentHorz_Centre, SVGTextAlignmentHorz_Right };
enum SVGTextAlignmentVert { SVGTextAlignmentVert_Top, SVGTextAlignmentVert_Middle, SVGTextAlignmentVert_Bottom };
enum SVGTextBoxType {
  SVGTextBox_None,
  SVGTextBox_Wrap,  // lines end within the box
  SVGTextBox_Fit    // lines that are too wide are squeezed
};
enum SVGTextFixedWidth { SVGTextFixedWidth_None, SVGTextFixedWidth_Numbers, SVGTextFixedWidth_All };

// How a number, or a time in whole seconds, is written. Doubled letters mean at least two digits; lower-case letters
// appear in the text.
enum SVGTextNumberFormat {
  SVGTextNumberFormat_General,
  SVGTextNumberFormat_Separated,
  SVGTextNumberFormat_HH_MM,
  SVGTextNumberFormat_HH_MM_SS,
  SVGTextNumberFormat_dDD_hHH_mMM_sSS,
  SVGTextNumberFormat_dDD_hHH_mMM,
  SVGTextNumberFormat_dDDhHHmMMsSS,
  SVGTextNumberFormat_dDDhHHmMM,
  SVGTextNumberFormat_dD_hH_mM_sS,
  SVGTextNumberFormat_dD_hH_mM,
  SVGTextNumberFormat_dDhHmMsS,
  SVGTextNumberFormat_dDhHmM,
  SVGTextNumberFormat_hHH_mMM_sSS,
  SVGTextNumberFormat_hHH_mMM,
  SVGTextNumberFormat_hHHmMMsSS,
  SVGTextNumberFormat_hHHmMM,
  SVGTextNumberFormat_hH_mM_sS,
  SVGTextNumberFormat_hH_mM,
  SVGTextNumberFormat_hHmMsS,
  SVGTextNumberFormat_hHmM,
  SVGTextNumberFormat_dDD_hHH_mMM_sSS_Longest,
  SVGTextNumberFormat_dD_hH_mM_sS_Longest,
  SVGTextNumberFormat_dD_hH_mM_sS_Longest2,
  SVGTextNumberFormat_Total
};

// Shows a dictionary phrase, plain text or a number. Layout is lazy, so frequent changes are cheap.
//
// Texts of the source format eUIT are aligned within their box, the others around their position.
class SVGText final : public SVGEntity {
 public:
  explicit SVGText(int reserve = 0);  // reserves that many quads
  // Copies the text, font, colours, box and alignment.
  explicit SVGText(const SVGText& source, int reserve = 0);
  ~SVGText() override;

  // ---- content ----
  // Shows the phrase of a tag, or the tag itself when it has none. 'Quoted' text is shown as it is.
  void SetTextTag(std::string_view tag);
  void SetText(std::string_view text);
  void SetNumber(int value, SVGTextNumberFormat format);  // always on one line
  static std::string FormatNumber(int value, SVGTextNumberFormat format);
  const std::string& GetText() const { return m_Text; }  // the tag of a phrase
  std::string_view GetDisplayString() const;             // what the player reads
  void SetDictionary(const std::string& name);
  void Touch() { m_TextDirty = true; }  // call after the language changed

  // ---- font and colour ----
  void SetFont(const std::string& name);
  void SetFont(FontResource* font) { Change(m_pFont, font); }
  bool CanShow(char16_t character) const;  // false for a character that the font lacks, which is drawn as "%"
  void SetFontSize(float size) { Change(m_FontSize, size); }  // the height of "/", in scene units
  float GetFontSize();
  // From now on uses the largest font size in this range with which the text fits the bounds.
  void SetAutoFontSize(Vector2 boundsMax, float minSize, float maxSize);
  void DisableAutoFontSize(float size);
  void SetSpacing(float spacing) { Change(m_Spacing, spacing); }  // multiplies the font's own letter spacing
  float GetSpacing() const { return m_Spacing; }
  void SetFixedWidth(SVGTextFixedWidth fixedWidth) { Change(m_FixedWidth, fixedWidth); }
  // A text inherits only the opacity of its parents, not their colour.
  void SetFillColour(const Colour& colour);
  void SetStrokeColour(const Colour& colour) { m_StrokeColour = colour; }

  // ---- layout ----
  void SetTextBox(SVGTextBoxType type, Vector2 origin, Vector2 size);
  void SetTextBoxType(SVGTextBoxType type) { Change(m_TextBoxType, type); }
  void SetTextBoxOrigin(Vector2 origin) { Change(m_TextBoxOrigin, origin); }
  void SetTextBoxSize(Vector2 size) { Change(m_TextBoxSize, size); }
  SVGTextBoxType GetTextBoxType() const { return m_TextBoxType; }
  Vector2 GetTextBoxOrigin() const { return m_TextBoxOrigin; }
  Vector2 GetTextBoxSize() const { return m_TextBoxSize; }
  void SetAlignmentHorz(SVGTextAlignmentHorz alignment);
  void SetAlignmentVert(SVGTextAlignmentVert alignment);
  void SetAlignment(SVGTextAlignmentHorz alignment) { SetAlignmentHorz(alignment); }
  void SetAlignment(SVGTextAlignmentVert alignment) { SetAlignmentVert(alignment); }
  SVGTextAlignmentHorz GetAlignmentHorz() const { return m_HorzAlign; }
  SVGTextAlignmentVert GetAlignmentVert() const { return m_VertAlign; }
  void UpdateAlignment();  // positions the entity's rectangle according to the alignment

  // ---- typewriter effect ----
  void SetTeleTypingEnabled(bool enabled) { m_TeleTypeEnabled = enabled; }
  bool IsTeleTypingEnabled() const { return m_TeleTypeEnabled; }
  bool IsTeleTyping() const { return m_TeleTypeEnabled && m_TeleTypeDirection != 0; }
  void TriggerTeleTypeReveal();
  void TriggerTeleTypeRemoval();
  float m_TeleTypeSpeed = 25, m_TeleTypeRemovalSpeed = 50;  // glyphs a second

  // ---- layout results ----
  struct TextQuad {
    Vector2 m_TopLeft, m_BotRight;  // in the text's own units
    Float4 m_TexCoords;             // lower left and upper right texture coordinates
    Float4 GetRect() const { return loadFloat4(&m_TopLeft); }
    void SetRect(Float4 rect) { storeFloat4(&m_TopLeft, rect); }
  };
  void UpdateText();                        // lays it out now, if anything changed
  const std::vector<TextQuad>& GetQuads();  // all of one layer, then all of the next
  Vector2 GetSize();                        // the size of the laid-out text
  bool IsRightToLeft();                     // true when its lines begin at the right
  void Render() override;
  Bounds GetBoundsExlcudeChildren() override;
  void RecurseCalculateBounds(Bounds& bounds) override;

  // Draws with the system font instead, over everything. Does nothing when there is no font at `path`.
  void SetSystemFont(const std::string& path, float scale, int outlinePixels);
  void HideSystemFont(bool hide) { m_UseSystemFont = !hide; }
  void OnGUIRender() override;

  // ---- flags for the owner; they are copied but have no effect here ----
  void Set3DText(bool is3D) { m_3DText = is3D; }
  bool Is3DText() const { return m_3DText; }
  void SetColourOverride(bool overrides) { m_ColourOverride = overrides; }
  bool GetColourOverride() const { return m_ColourOverride; }

  // ---- switches for developers; they affect all texts at their next layout ----
  static void ToggleShowTextExtent() {
    m_ShowTextExtent = !m_ShowTextExtent;
  }  // the box in green, the glyph bounds in red
  static bool GetTextExtent() { return m_ShowTextExtent; }
  static void ToggleKerning() { m_Kerning = !m_Kerning; }  // without kerning, a glyph's offset also advances the pen
  static bool GetKerning() { return m_Kerning; }

 private:
  friend class GlyphLayout;
  // Consecutive quads that share a texture and a colour.
  struct Run {
    std::shared_ptr<Material> material;
    const Colour* colour;  // may change without a new layout
    size_t begin, count;
    size_t firstGlyph;  // within its layer
  };
  // The glyphs of all layers, before they are moved to their final position.
  struct Block {
    Bounds bounds{Vector2(0), Vector2(0)};
    float heightOfNine = 0;
    bool isOneLine = true;
  };

  template <class T>
  void Change(T& field, T value) {
    if (field == value) return;
    field = value;
    Touch();
  }
  void FitFontSize();
  void LayOut();
  void AddExtentQuads();
  void AddRuns(const FontLayer& layer, std::u16string_view words, size_t begin, size_t count);
  void PositionBlock(const Block& block);
  void AdvanceTeleType(float delta);
  void DrawRun(const Run& run, TRWSpriteRenderer& renderer);

  std::string m_Text;
  bool m_DictionaryText = true;
  DictionaryResource* m_pDictionary = nullptr;
  bool m_IsFormattedNumber = false;
  int m_NumberValue = 0;
  SVGTextNumberFormat m_NumberFormat = SVGTextNumberFormat_Total;

  FontResource* m_pFont = nullptr;
  float m_FontSize = 0, m_Spacing = 1;
  SVGTextFixedWidth m_FixedWidth = SVGTextFixedWidth_None;
  Colour m_FillColour, m_StrokeColour;
  SVGTextAlignmentHorz m_HorzAlign = SVGTextAlignmentHorz_Left;
  SVGTextAlignmentVert m_VertAlign = SVGTextAlignmentVert_Top;
  SVGTextBoxType m_TextBoxType = SVGTextBox_None;
  Vector2 m_TextBoxOrigin{0}, m_TextBoxSize{0};
  bool m_UseFixedVerticalAlignmentSingleLine = Kiv::EngineConfig::SVGTEXT_USE_FIXED_VERTICAL_ALIGNMENT;
  bool m_3DText = false, m_ColourOverride = false;

  bool m_TextDirty = true;
  std::vector<TextQuad> m_Quads;
  std::vector<Run> m_runs;
  size_t m_CursorStartQuad = 0;  // the first glyph; the quads before it show the debug extent
  size_t m_glyphCount = 0;       // of one layer
  bool m_isRightToLeft = false;
  float m_AnchorYOffset = 0;  // the upper edge of the laid-out text

  bool m_AutoSetFontSizeEnabled = false;
  Vector2 m_AutoFontSizeBoundsSizeMax{0};
  float m_AutoFontSizeMinSize = 1, m_AutoFontSizeMaxSize = 100;

  bool m_TeleTypeEnabled = false;
  float m_TeleTypeValue = 0;    // glyphs that are shown
  int m_TeleTypeDirection = 1;  // 1 reveals, -1 removes, 0 rests

  bool m_UseSystemFont = false;
  std::shared_ptr<const GlyphSheet> m_SystemFont;
  float m_SystemFontScale = 1;
  int m_SystemFontOutline = 0;

  static inline bool m_ShowTextExtent = false, m_Kerning = true;
};
