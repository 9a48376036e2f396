/*
 * Turns a text's current string into positioned quads and the runs that draw them. LayOut resolves
 * the string, lets one GlyphLayout per usable font layer write into the shared m_Quads, groups
 * those quads into runs by texture and colour, and passes the combined bounds to PositionBlock.
 * m_CursorStartQuad separates the debug quads from the glyphs, so it must be settled before the
 * first layer is written.
 */
#include <algorithm>
#include <span>

#include "Kiv/SVG/text/BidiText.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/GlyphLayout.h"
#include "Kiv/SVG/text/SVGText.h"
#include "core/framework/debug/Debug.h"

namespace {

constexpr Colour kShadow{0, 0, 0, 1}, kBoxExtent{0, 1, 0, .5f}, kGlyphExtent{1, 0, 0, .5f};

}  // namespace

std::string_view SVGText::GetDisplayString() const {
  const std::string_view text = m_Text;
  if (!m_DictionaryText) return text;
  // A quoted text such as 'Play' shows Play without a lookup. Two bare quotes are too short to be
  // stripped.
  if (text.size() > 2 && (text.front() == '\'' || text.front() == '"') && text.back() == text.front())
    return text.substr(1, text.size() - 2);
  const std::string* phrase = m_pDictionary ? m_pDictionary->GetPhrase(text) : nullptr;
  // An empty phrase passes this check, yet the tag is shown in its place.
  Kiv::Debug::Assert(phrase || text.empty() || !m_pDictionary, "There is no phrase ", text, " for the text ",
                     GetName());
  return phrase && !phrase->empty() ? *phrase : text;
}

void SVGText::LayOut() {
  static BidiText s_characters;  // shared, since texts are laid out one at a time
  s_characters.SetText(GetDisplayString());
  m_isRightToLeft = s_characters.IsRightToLeft();
  m_runs.clear();
  m_CursorStartQuad = m_glyphCount = 0;
  if (m_ShowTextExtent) AddExtentQuads();
  size_t filled = m_CursorStartQuad;
  // The layouts write through a raw pointer, so the worst case is reserved up front: five
  // characters in two layers take ten quads. The surplus is cut off after the loop.
  m_Quads.resize(filled + s_characters.GetCharacters().size() * size_t(m_pFont->NumLayers()));

  Block block;
  for (int index = 0; index < m_pFont->NumLayers(); index++) {
    const FontLayer& layer = m_pFont->GetLayer(index);
    if (layer.GetFontSize() <= 0) continue;
    GlyphLayout layout(*this, s_characters, layer);
    const size_t count = layout.LayOut(m_Quads.data() + filled);
    if (count == 0) continue;
    AddRuns(layer, s_characters.GetCharacters(), filled, count);
    // The first layer that writes quads replaces the default bounds, which would otherwise pull
    // the point (0, 0) into the union.
    if (filled == m_CursorStartQuad) block = {layout.GetBounds(), layout.GetHeightOfNine()};
    block.bounds.Include(layout.GetBounds().tl);
    block.bounds.Include(layout.GetBounds().br);
    block.isOneLine = layout.GetLineCount() < 2;
    filled += count;
    m_glyphCount = std::max(m_glyphCount, count);
  }
  m_Quads.resize(filled);
  PositionBlock(block);
}

// The last quad is fitted around the glyphs after layout.
void SVGText::AddExtentQuads() {
  static const auto s_plain = Material::Create("Custom/SpriteShader");
  m_Quads.clear();
  const auto add = [&](const Colour& colour) {
    m_runs.push_back({s_plain, &colour, m_Quads.size(), 1, 0});
    m_Quads.push_back({m_TextBoxOrigin, m_TextBoxOrigin + m_TextBoxSize, Float4{0, 0, 1, 1}});
  };
  if (m_TextBoxType == SVGTextBox_Wrap) add(kBoxExtent);
  add(kGlyphExtent);
  m_CursorStartQuad = m_Quads.size();
}

void SVGText::AddRuns(const FontLayer& layer, std::u16string_view characters, size_t begin, size_t count) {
  const Colour* colour = &m_FillColour;
  if (layer.GetLayerType() == FontLayerType_Shadow) colour = &kShadow;
  if (layer.GetLayerType() == FontLayerType_Stroke) colour = &m_StrokeColour;
  if (layer.GetTextureCount() == 1) {
    m_runs.push_back({layer.GetFontTexture(0), colour, begin, count, 0});
    return;
  }
  // Counts quads, so a character without a glyph must not advance it. At 0 it forces a new run,
  // even if the previous layer ended on the same texture. Textures A, A, B give a run of 2 and a
  // run of 1 whose firstGlyph is 2.
  size_t index = 0;
  for (const char16_t c : characters) {
    const FontEntry* glyph = GlyphLayout::FindGlyph(layer, c);
    if (!glyph) continue;
    const auto& material = layer.GetFontTexture(glyph->GetBitmapIndex());
    if (index == 0 || material != m_runs.back().material) m_runs.push_back({material, colour, begin + index, 0, index});
    m_runs.back().count++;
    index++;
  }
}

void SVGText::PositionBlock(const Block& block) {
  const Vector2 size = block.bounds.br - block.bounds.tl;
  // A single line uses the height of "9", so that descenders do not shift it up.
  const bool isFixed = block.isOneLine && block.heightOfNine > 0 && m_UseFixedVerticalAlignmentSingleLine;
  const float toBoxTop = m_TextBoxOrigin.y - block.bounds.tl.y;
  Vector2 shift(0);
  if (GetSVGSourceFormat() == eUIT) {
    // The alignment is 0, 1 or 2 and so takes none, half or all of the free height. In a box 40
    // high, a text 20 high set to Middle starts 10 below the box's top.
    const float freeHeight = m_TextBoxSize.y - (isFixed ? block.heightOfNine : size.y);
    shift = {m_TextBoxOrigin.x, toBoxTop + freeHeight * float(m_VertAlign) / 2};
  } else if (m_TextBoxType == SVGTextBox_Wrap && m_VertAlign == SVGTextAlignmentVert_Middle) {
    // A text taller than the box starts at its top instead of rising above it.
    shift.y = toBoxTop + std::max((m_TextBoxSize.y - size.y) / 2, 0.f);
  }

  const Float4 rectShift = toFloat4(shift, shift);
  for (TextQuad& quad : std::span(m_Quads).subspan(m_CursorStartQuad)) quad.SetRect(quad.GetRect() + rectShift);
  if (m_CursorStartQuad > 0)
    m_Quads[m_CursorStartQuad - 1].SetRect(toFloat4(block.bounds.tl, block.bounds.br) + rectShift);
  m_AnchorYOffset = block.bounds.tl.y + shift.y;
  SetSize(size);
  if (GetSVGSourceFormat() == eSVG) UpdateAlignment();
}
