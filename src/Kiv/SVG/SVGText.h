#pragma once
#include <string>
#include <vector>

#include "Kiv/SVG/Four.h"
#include "Kiv/SVG/SVGEntity.h"
#include "Kiv/SVG/TRWSpriteRenderer.h"

class DictionaryResource;
class FontResource;

enum SVGTextAlignmentHorz { SVGTextAlignmentHorz_Left, SVGTextAlignmentHorz_Centre, SVGTextAlignmentHorz_Right };
enum SVGTextAlignmentVert { SVGTextAlignmentVert_Top, SVGTextAlignmentVert_Middle, SVGTextAlignmentVert_Bottom };
enum SVGTextBoxType {
  SVGTextBox_None,
  SVGTextBox_Wrap,  // lines end within the box
  SVGTextBox_Fit    // a line that is too wide is squeezed
};
enum SVGTextFixedWidth { SVGTextFixedWidth_None, SVGTextFixedWidth_Numbers, SVGTextFixedWidth_All };

// How a number, or a time in whole seconds, is written. Doubled letters have two digits at least; the lower case ones
// stand in the text.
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

// Shows words: a phrase of the dictionary, plain text or a number. It is laid out anew when it is next looked at after
// a change, so changing it often costs little.
class SVGText final : public SVGEntity {
 public:
  SVGText() : SVGEntity(SVGEntityType_Text) {}
  explicit SVGText(const SVGText& source);
  ~SVGText() override;

  // ---- what it says ----
  void SetTextTag(std::string_view tag);  // a phrase; the tag itself when there is none, and 'quoted' words as they are
  void SetText(std::string_view text);
  void SetNumber(int value, SVGTextNumberFormat format);
  static std::string FormatNumber(int value, SVGTextNumberFormat format);
  const std::string& GetText() const { return m_Text; }  // the tag of a phrase
  void SetDictionary(const std::string& name);

  // ---- how it is set ----
  void SetFont(const std::string& name);
  void SetFont(FontResource* font);
  void SetFontSize(float size);  // the height of "/", in scene units
  float GetFontSize() const { return m_FontSize; }
  void SetFillColour(const Colour& colour);
  void SetStrokeColour(const Colour& colour) { m_StrokeColour = colour; }
  void SetAlignment(SVGTextAlignmentHorz alignment);
  void SetAlignment(SVGTextAlignmentVert alignment);
  SVGTextAlignmentHorz GetAlignmentHorz() const { return m_HorzAlign; }
  SVGTextAlignmentVert GetAlignmentVert() const { return m_VertAlign; }
  void SetTextBox(SVGTextBoxType type, Vector2 origin, Vector2 size);
  Vector2 GetTextBoxOrigin() const { return m_TextBoxOrigin; }
  Vector2 GetTextBoxSize() const { return m_TextBoxSize; }
  SVGTextBoxType GetTextBoxType() const { return m_TextBoxType; }
  void SetSpacing(float spacing);
  float GetSpacing() const { return m_Spacing; }
  void SetFixedWidth(SVGTextFixedWidth fixedWidth);
  // Takes the largest font size between the two with which the text stays within the bounds.
  void SetAutoFontSize(Vector2 boundsMax, float minSize, float maxSize);
  void DisableAutoFontSize(float size);
  void Touch() { m_TextDirty = true; }  // the dictionary speaks another language now

  // ---- letter by letter ----
  void SetTeleTypingEnabled(bool enabled) { m_TeleTypeEnabled = enabled; }
  bool IsTeleTypingEnabled() const { return m_TeleTypeEnabled; }
  bool IsTeleTyping() const { return m_TeleTypeEnabled && m_TeleTypeDirection != 0; }
  void TriggerTeleTypeReveal();
  void TriggerTeleTypeRemoval();

  // Draws with the platform's plain letters instead, over everything. Nothing changes when there are none at `path`.
  void SetSystemFont(const std::string& path, float scale, int outlinePixels);
  void HideSystemFont(bool hide) { m_UseSystemFont = !hide; }
  void OnGUIRender() override;

  struct TextQuad {
    Four m_Place;    // left, top, right, bottom in the text's own units
    Four m_Picture;  // lower left and upper right corner on the font's picture
  };
  const std::vector<TextQuad>& GetQuads();  // all of one layer, then all of the next
  Vector2 GetTextSize();

  void Render() override;
  void RecurseCalculateBounds(Bounds& bounds) override;

 private:
  friend class TextSetter;
  // Letters in a row that share a picture and a colour.
  struct Run {
    std::shared_ptr<Material> material;
    int layer;
    size_t begin;  // goes on to the next one
  };

  void UpdateText();  // makes the quads fit the text
  void LayOut();
  void PlaceBlock(const Bounds& bounds, bool isOneLine, Vector2 heightOfNine);
  void FitFontSize();
  bool IsWithin(Vector2 bounds) const;
  void UpdateAlignment();
  std::u16string GetDisplayString() const;
  Colour GetLayerColour(int layer) const;
  void AdvanceTeleType(float delta, size_t letters);
  TextQuad Revealed(TextQuad quad, size_t letter) const;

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

  bool m_TextDirty = true;
  std::vector<TextQuad> m_Quads;
  std::vector<Run> m_runs;
  float m_AnchorYOffset = 0;  // the upper edge of the laid-out text

  bool m_AutoSetFontSizeEnabled = false;
  Vector2 m_AutoFontSizeBoundsSizeMax{0};
  float m_AutoFontSizeMinSize = 1, m_AutoFontSizeMaxSize = 100;

  bool m_TeleTypeEnabled = false;
  float m_TeleTypeValue = 0;    // letters that are shown
  int m_TeleTypeDirection = 1;  // 1 reveals, -1 removes, 0 rests

  bool m_UseSystemFont = false;
  float m_SystemFontScale = 1;
  int m_SystemFontOutline = 0;
};
