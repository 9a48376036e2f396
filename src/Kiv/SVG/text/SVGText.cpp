/*
 * Stores a text with its font, box and effects, lays it out on demand and draws it. Setters that
 * change the content call Touch, and the layout waits until UpdateText is reached through Render,
 * the bounds or a getter such as GetSize. Render then draws the resulting runs, which the
 * typewriter effect may cut short. A text with a system font skips all of this and is drawn as a
 * label by OnGUIRender.
 */
#include "Kiv/SVG/text/SVGText.h"

#include <algorithm>
#include <cmath>
#include <span>

#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "Kiv/SVG/sprites/TRWSpriteRenderer.h"
#include "Kiv/SVG/text/BidiText.h"
#include "Kiv/SVG/text/DictionaryManager.h"
#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/OnGUIRenderer.h"
#include "core/framework/KIVNode.h"
#include "core/framework/debug/Debug.h"
#include "engine/drawing/ImmediateGui.h"
#include "engine/drawing/cameras/Camera.h"
#include "engine/files/Codecs.h"

SVGText::SVGText(int reserve) : SVGEntity(SVGEntityType_Text) { m_Quads.reserve(size_t(std::max(reserve, 0))); }

// Copies content and style, while the typewriter, automatic font size, number and system font
// state start afresh.
SVGText::SVGText(const SVGText& source, int reserve)
    : SVGEntity(source),
      m_Text(source.m_Text),
      m_DictionaryText(source.m_DictionaryText),
      m_pDictionary(source.m_pDictionary),
      m_pFont(source.m_pFont),
      m_FontSize(source.m_FontSize),
      m_Spacing(source.m_Spacing),
      m_FillColour(source.m_FillColour),
      m_StrokeColour(source.m_StrokeColour),
      m_HorzAlign(source.m_HorzAlign),
      m_VertAlign(source.m_VertAlign),
      m_TextBoxType(source.m_TextBoxType),
      m_TextBoxOrigin(source.m_TextBoxOrigin),
      m_TextBoxSize(source.m_TextBoxSize),
      m_3DText(source.m_3DText),
      m_ColourOverride(source.m_ColourOverride) {
  m_Quads.reserve(size_t(std::max(reserve, 0)));
  SetSVGEntityType(SVGEntityType_Text);
  SetSVGSourceFormat(source.GetSVGSourceFormat());
  SetSize(source.SVGEntity::GetSize());
  UpdateAlignment();
}

SVGText::~SVGText() {
  // Instance would create the renderer, so it is called only when one exists.
  if (OnGUIRenderer::IsInstanced()) OnGUIRenderer::Instance().DeRegisterItem(*this);
}

// ---- content ----

void SVGText::SetTextTag(std::string_view tag) {
  m_IsFormattedNumber = false;
  if (m_DictionaryText && m_Text == tag) return;
  m_Text = tag;
  m_DictionaryText = true;
  Touch();
}

void SVGText::SetText(std::string_view text) {
  m_IsFormattedNumber = false;
  if (!m_DictionaryText && m_Text == text) return;
  m_Text = text;
  m_DictionaryText = false;
  Touch();
}

void SVGText::SetNumber(int value, SVGTextNumberFormat format) {
  if (m_IsFormattedNumber && m_NumberValue == value && m_NumberFormat == format) return;
  m_NumberValue = value;
  m_NumberFormat = format;
  SetText(FormatNumber(value, format));
  // SetText clears this flag, so it must be set last; the layout reads it to squeeze a number
  // instead of wrapping it.
  m_IsFormattedNumber = true;
}

void SVGText::SetDictionary(const std::string& name) {
  DictionaryManager* manager = DictionaryManager::Instance();
  m_pDictionary = manager ? manager->LoadDictionary(name) : nullptr;
  Kiv::Debug::Assert(m_pDictionary, "DictionaryResource: Could not find dictionary");
}

// ---- font and colour ----

void SVGText::SetFont(const std::string& name) {
  FontManager* manager = FontManager::Instance();
  SetFont(manager ? manager->LoadFont(name) : nullptr);
  Kiv::Debug::Assert(m_pFont, "FontResource: Could not find font");
}

// Asks for the glyph itself in the first layer, so the "%" fallback does not count. Spaces pass
// even without a font.
bool SVGText::CanShow(char16_t character) const {
  return isSpace(character) || (m_pFont && m_pFont->GetLayer(0).HasGlyph(character));
}

float SVGText::GetFontSize() {
  if (m_AutoSetFontSizeEnabled) UpdateText();
  return m_FontSize;
}

void SVGText::SetAutoFontSize(Vector2 boundsMax, float minSize, float maxSize) {
  m_AutoSetFontSizeEnabled = true;
  m_AutoFontSizeBoundsSizeMax = glm::abs(boundsMax);
  m_AutoFontSizeMinSize = minSize;
  m_AutoFontSizeMaxSize = maxSize;
  m_FontSize = maxSize;
  Touch();
}

void SVGText::DisableAutoFontSize(float size) {
  m_AutoSetFontSizeEnabled = false;
  SetFontSize(size);
}

void SVGText::SetFillColour(const Colour& colour) {
  m_FillColour = colour;
  SetColour(colour);
}

// ---- layout ----

void SVGText::SetTextBox(SVGTextBoxType type, Vector2 origin, Vector2 size) {
  SetTextBoxType(type);
  SetTextBoxOrigin(origin);
  SetTextBoxSize(size);
}

void SVGText::SetAlignmentHorz(SVGTextAlignmentHorz alignment) {
  Change(m_HorzAlign, alignment);
  UpdateAlignment();
}

void SVGText::SetAlignmentVert(SVGTextAlignmentVert alignment) {
  Change(m_VertAlign, alignment);
  UpdateAlignment();
}

void SVGText::UpdateAlignment() {
  // Alignment values 0, 1 and 2 become the fractions 0, .5 and 1: a size of 200 by 40 with values
  // 1 and 2 gives (-100, -40) plus the y offset. The stored size is used because GetSize could
  // start a layout.
  const Vector2 alignment(float(m_HorzAlign) / 2, float(m_VertAlign) / 2);
  SetAnchor(-SVGEntity::GetSize() * alignment + Vector2(0, m_AnchorYOffset));
}

// ---- layout results ----

void SVGText::UpdateText() {
  // Without a font the text stays dirty, so it is laid out once it has one.
  if (!m_TextDirty || !m_pFont || m_UseSystemFont) return;
  if (m_AutoSetFontSizeEnabled)
    FitFontSize();
  else
    LayOut();
  m_TextDirty = false;
}

// Tries every size from the largest down, because a smaller font may wrap differently and take more space. The text is
// measured in its own units, since its screen may be scaling up from zero.
void SVGText::FitFontSize() {
  constexpr float kStep = .5f;
  // From 12 down to 10.8 this tries 12, 11.5, 11 and 10.8. The minimum is kept even if it does not
  // fit, and a maximum at or below the minimum is tried once.
  for (m_FontSize = m_AutoFontSizeMaxSize;; m_FontSize = std::max(m_FontSize - kStep, m_AutoFontSizeMinSize)) {
    LayOut();
    // SVGText::GetSize would recurse endlessly here, because the text is still dirty.
    const Vector2 freeSpace = m_AutoFontSizeBoundsSizeMax - SVGEntity::GetSize();
    if ((freeSpace.x >= 0 && freeSpace.y >= 0) || !(m_FontSize > m_AutoFontSizeMinSize)) return;
  }
}

const std::vector<SVGText::TextQuad>& SVGText::GetQuads() {
  UpdateText();
  return m_Quads;
}

Vector2 SVGText::GetSize() {
  UpdateText();
  return SVGEntity::GetSize();
}

bool SVGText::IsRightToLeft() {
  UpdateText();
  return m_isRightToLeft;
}

// ---- typewriter effect ----

void SVGText::TriggerTeleTypeReveal() {
  m_TeleTypeEnabled = true;
  m_TeleTypeValue = 0;
  m_TeleTypeDirection = 1;
}

// Keeps the typed position, so a removal can begin in the middle of a reveal.
void SVGText::TriggerTeleTypeRemoval() {
  m_TeleTypeEnabled = true;
  m_TeleTypeDirection = -1;
}

// Moves the count of shown glyphs. With 10 glyphs, a speed of 30 and a delta of .02, 9.8 becomes
// 10.4, which is clamped to 10 and ends the movement. The effect stays enabled, so a text removed
// down to 0 remains hidden.
void SVGText::AdvanceTeleType(float delta) {
  if (m_TeleTypeDirection != 0)
    m_TeleTypeValue += delta * (m_TeleTypeDirection > 0 ? m_TeleTypeSpeed : -m_TeleTypeRemovalSpeed);
  const bool isOver = m_TeleTypeDirection > 0 ? m_TeleTypeValue > float(m_glyphCount) : m_TeleTypeValue < 0;
  if (!isOver) return;
  m_TeleTypeValue = std::clamp(m_TeleTypeValue, 0.f, float(m_glyphCount));
  m_TeleTypeDirection = 0;
}

// ---- drawing ----

namespace {

// Writes glyph quads as renderer vertices, with y up.
class GlyphVertexWriter {
 public:
  GlyphVertexWriter(const Matrix4& world, ColourBytes colour)
      : m_right(Twice(world[0])), m_down(Twice(world[1])), m_origin(Twice(world[3])), m_colour(colour) {}
  void Write(const SVGText::TextQuad& quad, SpriteVertex* corners) const {
    const Float4 rect = quad.GetRect(), texCoords = quad.m_TexCoords;
    // Handles two corners at once: the left one in the first two components, the right one in the
    // last two. With an identity matrix, the rectangle {2, 1, 6, 4} gives upper corners (2, -1)
    // and (6, -1) and lower corners (2, -4) and (6, -4).
    const Float4 sides = m_origin + m_right * shuffle<0, 0, 2, 2>(rect, rect);
    const Float4 upper = sides + m_down * shuffle<1, 1, 1, 1>(rect, rect);
    const Float4 lower = sides + m_down * shuffle<3, 3, 3, 3>(rect, rect);
    // The order is upper left, upper right, lower left, lower right. Upper corners take their v
    // from the fourth texture component, lower ones from the second.
    Write(shuffle<0, 1, 4, 7>(upper, texCoords), corners[0]);
    Write(shuffle<2, 3, 6, 7>(upper, texCoords), corners[1]);
    Write(shuffle<0, 1, 4, 5>(lower, texCoords), corners[2]);
    Write(shuffle<2, 3, 6, 5>(lower, texCoords), corners[3]);
  }

 private:
  static Float4 Twice(const Vector4& v) { return Float4{v.x, -v.y, v.x, -v.y}; }
  void Write(Float4 positionAndTexCoord, SpriteVertex& corner) const {
    // One store fills position and texture coordinates, so the colour must follow directly after
    // four floats.
    static_assert(offsetof(SpriteVertex, colour) == sizeof positionAndTexCoord);
    storeFloat4(&corner, positionAndTexCoord);
    corner.colour = m_colour;
  }

  const Float4 m_right, m_down, m_origin;
  const ColourBytes m_colour;
};

// Returns the quad scaled about its centre.
SVGText::TextQuad scaled(SVGText::TextQuad quad, float scale) {
  // Averaging the rectangle with its swapped corners gives the centre twice. {0, 0, 10, 20} has
  // the centre (5, 10) and at scale 1.4 becomes {-2, -4, 12, 24}.
  const Float4 rect = quad.GetRect(), centre = (rect + shuffle<2, 3, 0, 1>(rect, rect)) / 2;
  quad.SetRect(centre + (rect - centre) * scale);
  return quad;
}

}  // namespace

void SVGText::Render() {
  TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get();
  constexpr float kMinAlpha = .01f;
  // Tested before any work, so a text that is nearly transparent is not laid out and its
  // typewriter effect pauses.
  if (!renderer || !m_pFont || m_UseSystemFont || GetRenderColour().a <= kMinAlpha) return;
  UpdateText();
  if (m_TeleTypeEnabled) {
    AdvanceTeleType(KIVNode::g_PollRate);
    if (m_TeleTypeValue <= 0) return;
  }
  for (const Run& run : m_runs) DrawRun(run, *renderer);
}

void SVGText::DrawRun(const Run& run, TRWSpriteRenderer& renderer) {
  // Runs before m_CursorStartQuad are not glyphs: they are unmasked, are never queued and ignore
  // the typewriter effect.
  const bool isGlyph = run.begin >= m_CursorStartQuad;
  std::span<const TextQuad> quads(&m_Quads[run.begin], run.count);
  size_t typed = quads.size();  // the glyph being typed or removed; later ones are hidden
  if (m_TeleTypeEnabled && isGlyph) {
    if (size_t(m_TeleTypeValue) < run.firstGlyph) return;
    // For a run from glyph 10 with 5 quads, a value of 12.6 makes typed 2 and keeps 3 quads; from
    // 15 on, all 5 are kept and none is scaled.
    typed = size_t(m_TeleTypeValue) - run.firstGlyph;
    quads = quads.first(std::min(typed + 1, quads.size()));
  }
  // Single-layer text can be batched with other texts; multiple layers must be drawn in order.
  const bool isMask = isGlyph && FontResource::FORCE_ALPHA_FONT_RENDERING;
  SpriteVertex* const corners = isGlyph && m_pFont->NumLayers() == 1
                                    ? renderer.Queue(run.material, isMask, quads.size())
                                    : renderer.Submit(run.material, isMask, quads.size());
  SVGMetrics::QuadsRendered += int(quads.size());

  // The run chooses the colour, but the alpha is the entity's, so all layers fade together.
  const GlyphVertexWriter writer(GetWorldMatrix(),
                                 Colour{run.colour->r, run.colour->g, run.colour->b, GetRenderColour().a});
  for (size_t i = 0; i < quads.size(); i++) writer.Write(quads[i], corners + 4 * i);
  // The last glyph is written again over its own corners: at 1.4 times its size while typing, .6
  // times while removing, unscaled once the movement has stopped.
  constexpr float kExtraScale = .4f;
  if (typed < quads.size())
    writer.Write(scaled(quads[typed], 1 + kExtraScale * float(m_TeleTypeDirection)), corners + 4 * typed);
}

SVGEntity::Bounds SVGText::GetBoundsExlcudeChildren() {
  UpdateText();
  return SVGEntity::GetBoundsExlcudeChildren();
}

void SVGText::RecurseCalculateBounds(Bounds& bounds) {
  Kiv::Debug::ProfilerBegin("SVGText::GetBounds");
  const Matrix4& world = GetWorldMatrix();
  // Takes all four corners, because under a rotation any of them can be the outermost.
  for (const TextQuad& quad : GetQuads())
    for (const float x : {quad.m_TopLeft.x, quad.m_BotRight.x})
      for (const float y : {quad.m_TopLeft.y, quad.m_BotRight.y}) bounds.Include(ToScene(world, {x, y}));
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling()) child->RecurseCalculateBounds(bounds);
  Kiv::Debug::ProfilerEnd();
}

// ---- system font ----

void SVGText::SetSystemFont(const std::string& path, float scale, int outlinePixels) {
  auto font = GlyphSheet::LoadPlain(path);
  if (!font) return;
  m_SystemFont = std::move(font);
  m_UseSystemFont = true;
  m_SystemFontScale = scale;
  m_SystemFontOutline = outlinePixels;
  OnGUIRenderer::Instance().RegisterEntity(*this);
}

void SVGText::OnGUIRender() {
  const Camera* camera = SVGHost::Get().camera.Get();
  if (!m_UseSystemFont || !m_SystemFont || !camera) return;
  const Vector3 centre = camera->WorldToScreen(Vector3(GetWorldPosition()));
  // Relies on the middle alignments following each other in the order of m_HorzAlign.
  const auto align = ImmediateGui::Align(int(ImmediateGui::eMiddleLeft) + int(m_HorzAlign));
  BidiText characters;
  characters.SetText(m_Text);
  const std::string visualText = toUtf8(characters.GetVisualText());
  const auto draw = [&](int x, int y, const Colour& colour) {
    const Rect rect{centre.x - m_TextBoxSize.x / 2 + float(x), centre.y - m_TextBoxSize.y / 2 + float(y),
                    m_TextBoxSize.x, m_TextBoxSize.y};
    ImmediateGui::DrawLabel(rect, visualText, std::floor(m_FontSize * m_SystemFontScale), align, colour,
                            m_SystemFont.get());
  };
  // Four shifted copies form the outline; they come first so that the text covers them.
  if (const int o = m_SystemFontOutline; o > 0)
    for (auto [x, y] : {std::pair(-o, 0), {o, 0}, {0, -o}, {0, o}}) draw(x, y, m_StrokeColour);
  draw(0, 0, GetColour());
}
