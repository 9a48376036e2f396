/*
 * Keeps the words and style of a text and draws them as quads. Most setters only store a value and
 * mark the text dirty; the layout waits for UpdateText, which Render, the bounds and the quad and
 * size getters call first. UpdateText lays out once, or several times when the font size must be
 * fitted. Render then moves the letter-by-letter effect on and writes the quads run by run. With a
 * system font this path rests and OnGUIRender draws labels instead.
 */
#include "Kiv/SVG/SVGText.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/DictionaryManager.h"
#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/OnGUIRenderer.h"
#include "Kiv/SVG/SVGHost.h"
#include "Kiv/SVG/SVGMetrics.h"
#include "core/framework/Debug.h"
#include "core/framework/KIVNode.h"
#include "engine/drawing/ImmediateGui.h"

// Fixed width, automatic font size, letter-by-letter state and system font are not taken over and
// start at their defaults. The copy starts dirty, so it makes its own quads.
SVGText::SVGText(const SVGText& source)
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
      m_TextBoxSize(source.m_TextBoxSize) {
  SetSVGSourceFormat(source.GetSVGSourceFormat());
  SetSize(source.GetSize());
  SetAnchor(source.GetAnchor());
}

SVGText::~SVGText() {
  // Asks before calling Instance(), since a text may outlive the renderer. Texts that never
  // registered come through here too.
  if (OnGUIRenderer::IsInstanced()) OnGUIRenderer::Instance().DeRegisterItem(*this);
}

// ---- what it says ----

void SVGText::SetTextTag(std::string_view tag) {
  // Cleared even when the text stays the same. Otherwise SetNumber(5), SetTextTag("x"),
  // SetNumber(5) would return early at the last call and leave "x" standing.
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
  // Must follow SetText, which clears the flag.
  m_IsFormattedNumber = true;
}

void SVGText::SetDictionary(const std::string& name) {
  DictionaryManager* manager = DictionaryManager::Instance();
  // Without a dictionary GetDisplayString falls back to the tag itself.
  m_pDictionary = manager ? manager->LoadDictionary(name) : nullptr;
  Kiv::Debug::Assert(m_pDictionary, "DictionaryResource: Could not find dictionary");
}

// ---- how it is set ----

void SVGText::SetFont(const std::string& name) {
  FontManager* manager = FontManager::Instance();
  SetFont(manager ? manager->LoadFont(name) : nullptr);
  Kiv::Debug::Assert(m_pFont, "FontResource: Could not find font");
}

void SVGText::SetFont(FontResource* font) {
  m_pFont = font;
  Touch();
}

void SVGText::SetFontSize(float size) {
  m_FontSize = size;
  Touch();
}

void SVGText::SetFillColour(const Colour& colour) {
  // Needs no new layout, as Render looks the colour up for each run. SetColour serves OnGUIRender,
  // which reads GetColour.
  m_FillColour = colour;
  SetColour(colour);
}

void SVGText::SetAlignment(SVGTextAlignmentHorz alignment) {
  m_HorzAlign = alignment;
  Touch();
}

void SVGText::SetAlignment(SVGTextAlignmentVert alignment) {
  m_VertAlign = alignment;
  Touch();
}

void SVGText::SetTextBox(SVGTextBoxType type, Vector2 origin, Vector2 size) {
  m_TextBoxType = type;
  m_TextBoxOrigin = origin;
  m_TextBoxSize = size;
  Touch();
}

void SVGText::SetSpacing(float spacing) {
  m_Spacing = spacing;
  Touch();
}

void SVGText::SetFixedWidth(SVGTextFixedWidth fixedWidth) {
  m_FixedWidth = fixedWidth;
  Touch();
}

void SVGText::SetAutoFontSize(Vector2 boundsMax, float minSize, float maxSize) {
  // From now on each layout overwrites m_FontSize, so a size given to SetFontSize does not last
  // until DisableAutoFontSize is called.
  m_AutoSetFontSizeEnabled = true;
  m_AutoFontSizeBoundsSizeMax = glm::abs(boundsMax);
  m_AutoFontSizeMinSize = minSize;
  m_AutoFontSizeMaxSize = maxSize;
  Touch();
}

void SVGText::DisableAutoFontSize(float size) {
  m_AutoSetFontSizeEnabled = false;
  SetFontSize(size);
}

// The entity's rectangle lies round the text as its alignment has it.
void SVGText::UpdateAlignment() {
  // The enums count 0, 1, 2, which gives shares of 0, .5 and 1: a centred text 100 wide gets its
  // anchor at x = -50. The size must be set before this.
  const Vector2 share(float(m_HorzAlign) / 2, float(m_VertAlign) / 2);
  SetAnchor(-GetSize() * share + Vector2(0, m_AnchorYOffset));
}

void SVGText::UpdateText() {
  // Without a font, or with the system font, the text stays dirty, so it is laid out as soon as
  // the quads can be used.
  if (!m_TextDirty || !m_pFont || m_UseSystemFont) return;
  m_AutoSetFontSizeEnabled ? FitFontSize() : LayOut();
  m_TextDirty = false;
}

// The text is measured in its own units, for the screen round it may just be growing out of nothing.
bool SVGText::IsWithin(Vector2 bounds) const { return GetSize().x <= bounds.x && GetSize().y <= bounds.y; }

void SVGText::FitFontSize() {
  constexpr float kStep = .5f;
  const auto tries = [&](int steps) {
    // The clamp serves the last step: from 10 down to 8.7 there are 3 steps, and the third would
    // give 8.5.
    m_FontSize = std::max(m_AutoFontSizeMaxSize - float(steps) * kStep, m_AutoFontSizeMinSize);
    LayOut();
    return IsWithin(m_AutoFontSizeBoundsSizeMax);
  };
  if (tries(0)) return;
  // Halves the range between a size that is too large and the smallest.
  int tooLarge = 0, small = std::max(int(std::ceil((m_AutoFontSizeMaxSize - m_AutoFontSizeMinSize) / kStep)), 0);
  // With sizes from 20 to 10, small starts at 20 steps and the first middle, 10, tries size 15.
  // This takes for granted that a smaller size never needs more room.
  while (small - tooLarge > 1) {
    const int middle = (tooLarge + small) / 2;
    (tries(middle) ? small : tooLarge) = middle;
  }
  // Lays out once more, because the last try may have been a size that is too large. The smallest
  // size is kept even if the text does not fit with it.
  tries(small);
}

// The next layout rewrites this vector, so don't keep references to its elements across changes.
const std::vector<SVGText::TextQuad>& SVGText::GetQuads() {
  UpdateText();
  return m_Quads;
}

Vector2 SVGText::GetTextSize() {
  UpdateText();
  return GetSize();
}

// ---- letter by letter ----

void SVGText::TriggerTeleTypeReveal() {
  m_TeleTypeEnabled = true;
  m_TeleTypeValue = 0;
  m_TeleTypeDirection = 1;
}

void SVGText::TriggerTeleTypeRemoval() {
  m_TeleTypeEnabled = true;
  // The count is left alone, so a removal that interrupts a reveal runs back from the letters
  // shown so far.
  m_TeleTypeDirection = -1;
}

void SVGText::AdvanceTeleType(float delta, size_t letters) {
  constexpr float kRevealed = 25, kRemoved = 50;  // letters a second
  if (m_TeleTypeDirection == 0) return;
  m_TeleTypeValue += delta * (m_TeleTypeDirection > 0 ? kRevealed : -kRemoved);
  // Passing either end clamps the count and stops the effect, after which IsTeleTyping is false.
  // Ten letters take .4 seconds to appear and .2 to go.
  if (m_TeleTypeValue >= 0 && m_TeleTypeValue <= float(letters)) return;
  m_TeleTypeValue = std::clamp(m_TeleTypeValue, 0.f, float(letters));
  m_TeleTypeDirection = 0;
}

// ---- drawing ----

Colour SVGText::GetLayerColour(int layer) const {
  // Needs a font. Render replaces the alpha of whatever comes back.
  switch (m_pFont->GetLayer(layer).GetLayerType()) {
    case FontLayerType_Shadow:
      return {0, 0, 0, 1};
    case FontLayerType_Stroke:
      return m_StrokeColour;
    default:
      return m_FillColour;
  }
}

namespace {

// Writes letters as the renderer takes them, whose y grows up.
class LetterWriter {
 public:
  LetterWriter(const Matrix4& world, ColourBytes colour)
      : m_right(Twice(world[0])), m_down(Twice(world[1])), m_origin(Twice(world[3])), m_colour(colour) {}
  void Write(const SVGText::TextQuad& quad, SpriteVertex* corners) const {
    const Four place = quad.m_Place, picture = quad.m_Picture;
    // Holds x and y of the left side, then of the right side, so one addition each gives both
    // upper and both lower corners.
    const Four sides = m_origin + m_right * pick<0, 0, 2, 2>(place, place);
    const Four upper = sides + m_down * place[1], lower = sides + m_down * place[3];
    // Indices 0 to 3 pick from the first argument and 4 to 7 from the second: here the left upper
    // place with the picture's left and upper edge.
    Write(pick<0, 1, 4, 7>(upper, picture), corners[0]);
    Write(pick<2, 3, 6, 7>(upper, picture), corners[1]);
    Write(pick<0, 1, 4, 5>(lower, picture), corners[2]);
    Write(pick<2, 3, 6, 5>(lower, picture), corners[3]);
  }

 private:
  static Four Twice(const Vector4& v) { return Four{v.x, -v.y, v.x, -v.y}; }
  // A corner's place and its place on the picture.
  void Write(Four both, SpriteVertex& corner) const {
    // The copy fills everything before the colour, so place and picture must take up exactly those
    // bytes.
    static_assert(offsetof(SpriteVertex, colour) == sizeof both);
    std::memcpy(static_cast<void*>(&corner), &both, sizeof both);
    corner.colour = m_colour;
  }

  const Four m_right, m_down, m_origin;
  const ColourBytes m_colour;
};

}  // namespace

void SVGText::Render() {
  TRWSpriteRenderer* renderer = SVGHost::Get().renderer.Get();
  constexpr float kFaintest = .01f;
  if (!renderer || !m_pFont || m_UseSystemFont || GetRenderColour().a <= kFaintest) return;
  UpdateText();
  if (m_Quads.empty()) return;
  // Layers follow each other in m_Quads, so i % letters lets a letter appear in all layers at
  // once: with 30 quads in 3 layers, quad 12 is letter 2. The minimum of 1 avoids a modulo by
  // zero.
  const size_t letters = std::max(m_Quads.size() / size_t(m_pFont->NumLayers()), size_t(1));
  if (m_TeleTypeEnabled) {
    // The effect advances only here, so it pauses while the text is too faint to draw.
    AdvanceTeleType(KIVNode::g_PollRate, letters);
    if (m_TeleTypeValue <= 0) return;
  }
  // Text of one layer may be drawn together with other such text; more layers must stay in their order.
  const bool isHeldBack = m_pFont->NumLayers() == 1;
  for (size_t r = 0; r < m_runs.size(); r++) {
    const Run& run = m_runs[r];
    const size_t end = r + 1 < m_runs.size() ? m_runs[r + 1].begin : m_Quads.size(), count = end - run.begin;
    Colour colour = GetLayerColour(run.layer);
    colour.a = GetRenderColour().a;
    const LetterWriter writer(GetWorldMatrix(), colour);
    const bool isMask = FontResource::FORCE_ALPHA_FONT_RENDERING;
    SpriteVertex* corners =
        isHeldBack ? renderer->Queue(run.material, isMask, count) : renderer->Submit(run.material, isMask, count);
    SVGMetrics::QuadsRendered += int(count);
    for (size_t i = run.begin; i < end; i++, corners += 4)
      writer.Write(m_TeleTypeEnabled ? Revealed(m_Quads[i], i % letters) : m_Quads[i], corners);
  }
}

// Letters that are still to come have no size; the one that just comes or goes is larger or smaller.
SVGText::TextQuad SVGText::Revealed(TextQuad quad, size_t letter) const {
  // At 3.6 letters 0 to 2 are whole, letter 3 has scale 1.4 when revealing or .6 when removing,
  // and later ones shrink to their centre. They still fill their corners, so the quad count holds.
  const size_t shown = size_t(m_TeleTypeValue);
  if (letter < shown) return quad;
  const float scale = letter == shown ? 1 + .4f * float(m_TeleTypeDirection) : 0;
  const Four place = quad.m_Place, centre = (place + pick<2, 3, 0, 1>(place, place)) / 2;
  quad.m_Place = centre + (place - centre) * scale;
  return quad;
}

void SVGText::RecurseCalculateBounds(Bounds& bounds) {
  UpdateText();
  const Matrix4& world = GetWorldMatrix();
  // Takes all four corners, as a turned matrix can put any of them outermost.
  for (const TextQuad& quad : m_Quads)
    for (const float x : {quad.m_Place[0], quad.m_Place[2]})
      for (const float y : {quad.m_Place[1], quad.m_Place[3]}) bounds.Include(ToScene(world, {x, y}));
  for (SVGEntity* child = FirstChild(); child; child = child->NextSibling()) child->RecurseCalculateBounds(bounds);
}

// ---- the platform's letters ----

void SVGText::SetSystemFont(const std::string& path, float scale, int outlinePixels) {
  if (!GlyphSheet::LoadPlain(path)) return;
  m_UseSystemFont = true;
  m_SystemFontScale = scale;
  m_SystemFontOutline = outlinePixels;
  // Hiding the system font does not undo this; OnGUIRender checks the flag itself.
  OnGUIRenderer::Instance().RegisterEntity(*this);
}

void SVGText::OnGUIRender() {
  const Camera* camera = SVGHost::Get().camera.Get();
  if (!m_UseSystemFont || !camera) return;
  const Vector3 middle = camera->WorldToScreen(Vector3(GetWorldPosition()));
  // Relies on the middle alignments following each other as left, centre, right.
  const auto align = ImmediateGui::Align(int(ImmediateGui::eMiddleLeft) + int(m_HorzAlign));
  const auto draw = [&](int x, int y, const Colour& colour) {
    const Rect where{middle.x - m_TextBoxSize.x / 2 + float(x), middle.y - m_TextBoxSize.y / 2 + float(y),
                     m_TextBoxSize.x, m_TextBoxSize.y};
    ImmediateGui::DrawLabel(where, m_Text, std::floor(m_FontSize * m_SystemFontScale), align, colour);
  };
  // Four shifted copies make the outline; they come first so that the fill covers them.
  if (const int o = m_SystemFontOutline; o > 0)
    for (auto [x, y] : {std::pair(-o, 0), {o, 0}, {0, -o}, {0, o}}) draw(x, y, m_StrokeColour);
  draw(0, 0, GetColour());
}
