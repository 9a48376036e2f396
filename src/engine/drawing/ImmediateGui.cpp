/*
 * Collects rectangles during a frame and hands them to the renderer in one go. The drawing calls
 * only append quads to a state shared by the whole program, text becoming one quad per visible
 * glyph, and stamp them with the depth set at that moment. Submit sorts the quads, turns them into
 * vertices, indices and batches and empties the queue, so it has to follow the frame's drawing
 * calls. Buttons are tested for a press at once, while they are being queued.
 */
#include "engine/drawing/ImmediateGui.h"

#include <algorithm>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/drawing/Drawing.h"
#include "engine/drawing/textures/GlyphSheet.h"
#include "engine/drawing/textures/Texture.h"
#include "engine/files/Codecs.h"
#include "engine/input/Input.h"

namespace {

constexpr float kLineSpacing = 1.2f;
constexpr float kButtonMargin = 4;  // pixels

struct Quad {
  int depth;
  std::shared_ptr<Texture> texture;  // null draws a plain colour
  bool isMask;
  Rect where, part;  // `part` is the UV rectangle, from the lower left
  Colour colour;
};

struct GuiState {
  int depth = 0;
  std::vector<Quad> quads;
  int64_t pressedFrame = -1;  // in which a button took the press
  // Reused between frames to avoid allocations.
  std::vector<SpriteVertex> vertices;
  std::vector<uint32_t> indices;
  std::vector<SpriteBatch> batches;
};
GuiState& guiState() {
  static GuiState state;
  return state;
}

// The static pointer keeps the font loaded. If loading gives null, the next call tries again, so
// callers must cope with null.
const GlyphSheet* debugFont() {
  static std::shared_ptr<const GlyphSheet> font;
  if (!font) font = GlyphSheet::LoadPlain("Debug");
  return font.get();
}

// Measuring and drawing both step by this width, in font units, so that they agree. A character
// without a glyph takes no room.
float advanceOf(const GlyphSheet& font, char16_t c) {
  if (c == ' ' || c == 0xA0) return font.GetMetrics().m_SpaceW;
  const GlyphSheet::Glyph* glyph = font.Find(c);
  return glyph ? glyph->m_Width : 0;
}

float widthOf(const GlyphSheet& font, std::u16string_view line) {
  float width = 0;
  for (const char16_t c : line) width += advanceOf(font, c);
  return width;
}

// Breaks at line feeds and, where a line would be wider than `maxWidth` font units, at the last blank before that.
std::vector<std::u16string> breakLines(const GlyphSheet& font, std::u16string_view text, float maxWidth) {
  // Even empty text yields one line, so callers can rely on `lines.size() - 1`.
  std::vector<std::u16string> lines(1);
  // The place of the last blank in the current line. Without one there is nowhere to break, so a
  // single long word stays whole.
  size_t blank = std::u16string::npos;
  for (const char16_t c : text) {
    std::u16string& line = lines.back();
    if (c == '\n') {
      lines.emplace_back();
      blank = std::u16string::npos;
      continue;
    }
    if (c == ' ') blank = line.size();
    line += c;
    if (c == ' ' || blank == std::u16string::npos || widthOf(font, line) <= maxWidth) continue;
    // With characters one unit wide and a limit of 4, "ab cd" is too wide at the 'd'. `blank` is
    // 2, so "ab" stays, "cd" starts the next line and the blank is dropped. `line` must be cut
    // before push_back, which may move the strings.
    std::u16string rest = line.substr(blank + 1);
    line.resize(blank);
    lines.push_back(std::move(rest));
    blank = std::u16string::npos;
  }
  return lines;
}

void drawLine(const GlyphSheet& font, std::u16string_view line, Vector2 pen, float scale, const Colour& colour) {
  for (const char16_t c : line) {
    const GlyphSheet::Glyph* glyph = c == ' ' || c == 0xA0 ? nullptr : font.Find(c);
    // The glyph's V counts from the top, `part` from the bottom: m_V .25 with m_DV .125 gives a
    // lower edge of .625 and an upper one of .75.
    if (glyph && font.GetTexture(size_t(glyph->m_BitmapIndex)))
      guiState().quads.push_back({guiState().depth,
                                  font.GetTexture(size_t(glyph->m_BitmapIndex)),
                                  true,
                                  {pen.x + glyph->m_OffsetX * scale, pen.y + glyph->m_OffsetY * scale,
                                   glyph->m_SizeX * scale, glyph->m_SizeY * scale},
                                  {glyph->m_U, 1 - glyph->m_V - glyph->m_DV, glyph->m_DU, glyph->m_DV},
                                  colour});
    pen.x += advanceOf(font, c) * scale;
  }
}

void drawText(const Rect& where, std::string_view text, float fontSize, ImmediateGui::Align align, const Colour& colour,
              bool wraps, const GlyphSheet* font) {
  if (!font) return;
  // Pixels per font unit; the lower limit of 1 prevents a division by zero.
  const float scale = fontSize / std::max(1.f, font->GetMetrics().m_LineH);
  const auto lines = breakLines(*font, toUtf16(text), wraps ? where.width / scale : 1e9f);
  // The last line gets no extra spacing: three lines at 20 pixels are 20 * (1 + 1.2 * 2) = 68
  // high.
  const float height = fontSize * (1 + kLineSpacing * float(lines.size() - 1));
  const bool isMiddle = align >= ImmediateGui::eMiddleLeft;
  Vector2 pen(0, where.y + (isMiddle ? (where.height - height) / 2 : 0));
  for (const std::u16string& line : lines) {
    const float unusedWidth = where.width - widthOf(*font, line) * scale;
    // The column of `align` is 0, 1 or 2, which puts none, half or all of the unused width on the
    // left.
    pen.x = where.x + unusedWidth * float(align % 3) / 2;
    drawLine(*font, line, pen, scale, colour);
    pen.y += fontSize * kLineSpacing;
  }
}

// Only one button a frame can take a press, and the order of the calls decides which, not the
// depth.
bool takePress(const Rect& where) {
  GuiState& s = guiState();
  if (s.pressedFrame == Clock::GetFrame()) return false;
  for (const FingerTouch& touch : Input::GetTouches()) {
    if (touch.phase != FingerTouch::eBegan) continue;
    // Touches count y from the bottom of the window, the GUI from the top.
    if (!where.Contains({touch.position.x, float(ImmediateGui::GetHeight()) - touch.position.y})) continue;
    s.pressedFrame = Clock::GetFrame();
    return true;
  }
  return false;
}

}  // namespace

int ImmediateGui::GetWidth() { return Drawing::GetWidth(); }
int ImmediateGui::GetHeight() { return Drawing::GetHeight(); }

void ImmediateGui::SetDepth(int depth) { guiState().depth = depth; }

void ImmediateGui::DrawTexture(const Rect& where, const std::shared_ptr<Texture>& texture, Colour colour) {
  guiState().quads.push_back({guiState().depth, texture, false, where, {0, 0, 1, 1}, colour});
}
void ImmediateGui::DrawFill(const Rect& where, Colour colour) { DrawTexture(where, nullptr, colour); }

void ImmediateGui::DrawLabel(const Rect& where, std::string_view text, float fontSize, Align align, Colour colour,
                             const GlyphSheet* font) {
  drawText(where, text, fontSize, align, colour, false, font ? font : debugFont());
}

bool ImmediateGui::DrawButton(const Rect& where, std::string_view text, float fontSize, bool wordWrap, Colour tint) {
  // The darker fill is one pixel smaller on each side, which leaves the first fill visible as a
  // border.
  const Rect inside{where.x + 1, where.y + 1, where.width - 2, where.height - 2};
  DrawFill(where, tint * Colour{.9f, .9f, .9f, .9f});
  DrawFill(inside, tint * Colour{.35f, .35f, .35f, .9f});
  const Rect inner{where.x + kButtonMargin, where.y, where.width - 2 * kButtonMargin, where.height};
  drawText(inner, text, fontSize, eMiddleCentre, {}, wordWrap, debugFont());
  return takePress(where);
}

// Breaks only at line feeds and always measures with the debug font. Empty text is 0 wide and one
// line high.
Vector2 ImmediateGui::MeasureText(std::string_view text, float fontSize) {
  const GlyphSheet* font = debugFont();
  if (!font) return Vector2(0);
  const auto lines = breakLines(*font, toUtf16(text), 1e9f);
  float width = 0;
  for (const std::u16string& line : lines) width = std::max(width, widthOf(*font, line));
  return {width * fontSize / std::max(1.f, font->GetMetrics().m_LineH),
          fontSize * (1 + kLineSpacing * float(lines.size() - 1))};
}

void ImmediateGui::Submit(bool isDrawn) {
  GuiState& s = guiState();
  s.depth = 0;
  s.vertices.clear();
  s.indices.clear();
  s.batches.clear();
  // Discarded quads must go too, or they would pile up and appear in a later frame.
  if (!isDrawn) s.quads.clear();
  if (s.quads.empty()) return;
  // Greater depths are drawn first and so end up behind. The sort is stable because quads of equal
  // depth, such as a button and its text, must keep the order of their calls.
  std::stable_sort(s.quads.begin(), s.quads.end(), [](const Quad& a, const Quad& b) { return a.depth > b.depth; });
  const Vector2 middle(float(GetWidth()) / 2, float(GetHeight()) / 2);
  for (const Quad& quad : s.quads) {
    // Only neighbours can share a batch, since joining others would change what covers what.
    if (s.batches.empty() || s.batches.back().texture != quad.texture || s.batches.back().alphaOnly != quad.isMask) {
      SpriteBatch& batch = s.batches.emplace_back();
      batch.texture = quad.texture;
      batch.alphaOnly = quad.isMask;
      batch.firstIndex = uint32_t(s.indices.size());
    }
    const auto first = uint32_t(s.vertices.size());
    for (int corner = 0; corner < 4; corner++) {  // upper left, upper right, lower left, lower right
      const float right = float(corner % 2), down = float(corner >= 2);
      // Moves the origin to the middle of the window with y upwards: at 800x600, the upper left
      // pixel corner becomes (-400, 300).
      s.vertices.push_back(
          {{quad.where.x + right * quad.where.width - middle.x, middle.y - quad.where.y - down * quad.where.height},
           {quad.part.x + right * quad.part.width, quad.part.y + (1 - down) * quad.part.height},
           quad.colour});
    }
    // Two clockwise triangles that share the diagonal from upper left to lower right.
    for (const uint32_t corner : {0, 1, 3, 0, 3, 2}) s.indices.push_back(first + corner);
    s.batches.back().indexCount += 6;
  }
  s.quads.clear();
  Drawing::DrawSprites(s.vertices, s.indices, s.batches, middle.y);
}
