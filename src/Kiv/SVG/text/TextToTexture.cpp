/*
 * Paints a line of text into the pixels of a texture, using only the first layer of a font.
 * WriteText fills the target with the background, then lays the text out in one of two ways: equal
 * cells for ordinary text, or one connected row for bidirectional text. Both hand glyph rectangles
 * to Copy through a callback, and Copy blends them over the background. Apply follows once all
 * pixels are set.
 */
#include "Kiv/SVG/text/TextToTexture.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "Kiv/SVG/text/BidiText.h"
#include "Kiv/SVG/text/FontResource.h"
#include "core/framework/debug/Debug.h"
#include "engine/drawing/textures/Texture.h"

namespace {

Colour backgroundAt(const Texture* background, Vector2 tiling, const Texture& target, int x, int y) {
  if (!background) return {0, 0, 0, 0};
  // The fraction repeats the background: with a tiling of 2, pixel 75 of 100 gives 1.5 and samples
  // at 0.5.
  const Vector2 at = glm::fract(Vector2(x, y) / Vector2(target.GetWidth(), target.GetHeight()) * tiling);
  return background->Sample(at.x, at.y);
}

// Logs an error and returns null when the font has no glyph texture.
const FontLayer* firstLayerOf(const std::string& fontName) {
  FontManager* fonts = FontManager::Instance();
  const FontResource* font = fonts ? fonts->LoadFont(fontName) : nullptr;
  const Material* material = font && font->NumLayers() > 0 ? font->GetLayer(0).GetFontTexture(0).get() : nullptr;
  // The writers dereference this texture without another check, so a layer must not be returned
  // without it.
  if (material && material->m_Texture) return &font->GetLayer(0);
  if (!fonts)
    Kiv::Debug::LogError("TextToTexture.WriteText  font manager not ready");
  else if (!font)
    Kiv::Debug::LogError("TextToTexture.WriteText cant find font:", fontName);
  else
    Kiv::Debug::LogError(
        "TextToTexture.WriteText font must have atleast one layer , only the first layer will be used");
  return nullptr;
}

// A centred row of square cells, one for each character, in pixels.
struct Cells {
  int left, size, step;
};

// The gaps between the cells take at most half of the width.
Cells cellsFor(int characters, int width, int height) {
  // Needs at least one character, since it divides by the count. Eight characters in 256 by 16
  // pixels have a fitting gap of 16, limited to 10; the size of 22 is limited to the height of 16,
  // so the step is 26 and the row starts at 24. With fewer than two pixels a character, the size
  // is 0 and nothing is drawn.
  constexpr int kMaxGap = 10;
  const int fittingGap = width / 2 / characters, gap = std::clamp(fittingGap, 1, kMaxGap);
  const int size = std::clamp((width - characters * gap) / characters, 0, height);
  return {(width - characters * (size + gap)) / 2, size, fittingGap < 1 ? size : size + gap};
}

// Stretches a rectangle of a glyph texture over a rectangle of pixels.
using CopyGlyphs = std::function<void(const Texture& glyphs, Vector2 topLeft, Vector2 bottomRight, Float4 texCoords)>;

void writeCells(std::u16string_view characters, const FontLayer& layer, glm::ivec2 pixels, bool stretchHeight,
                const CopyGlyphs& copy) {
  const Cells cells = cellsFor(std::max(int(characters.size()), 1), pixels.x, pixels.y);
  for (size_t i = 0; i < characters.size() && cells.size > 0; i++) {
    // A space or a missing glyph leaves its cell empty, and later characters keep their places.
    const FontEntry* glyph = isSpace(characters[i]) ? nullptr : layer.FindEntry(characters[i]);
    if (!glyph) continue;
    constexpr float kFullWidth = 150;  // of a glyph that fills its cell, in layer units
    const float fraction = std::clamp(float(glyph->GetWidth()) / kFullWidth, .1f, 1.f);
    const float x = float(cells.left + int(i) * cells.step), size = float(cells.size);
    // Narrow glyphs are centred in their cell, widened by a pixel on each side. In a cell of 40, a
    // glyph 75 units wide has a fraction of 0.5 and a margin of 9, so it covers 22 pixels.
    const float margin = size * (1 - fraction) / 2 - 1;
    copy(*layer.GetFontTexture(0)->m_Texture, {x + margin, 0},
         {x + size - margin, stretchHeight ? float(pixels.y) : size}, glyph->GetTexCoords());
  }
}

// A row of laid-out glyphs, in layer units; y grows down.
struct Row {
  std::vector<std::pair<const FontEntry*, Float4>> glyphs;  // with their rectangles
  Float4 bounds{};
};

Row rowOf(std::u16string_view characters, const FontLayer& layer) {
  Row row;
  Float4 pen{};
  for (const char16_t c : characters) {
    if (isSpace(c)) {
      pen += Float4{1, 0, 1, 0} * layer.GetSpaceWidth();
    } else if (const FontEntry* glyph = layer.FindEntry(c)) {
      const Float4 rect = pen + glyph->GetRect();
      // Takes the left and top from the minimum and the right and bottom from the maximum. The
      // first glyph replaces the zero bounds, so that the origin is not included by accident.
      row.bounds =
          row.glyphs.empty() ? rect : shuffle<0, 1, 6, 7>(minimum(row.bounds, rect), maximum(row.bounds, rect));
      row.glyphs.emplace_back(glyph, rect);
      pen += glyph->GetAdvance();
    }
  }
  return row;
}

// Draws a glyph over a rectangle (left, lower, right, upper) of a mask without erasing the glyphs that it overlaps.
void addToMask(Texture& mask, Float4 rect, const Texture& glyphs, Float4 texCoords) {
  const Vector2 from(rect[0], rect[1]), to(rect[2], rect[3]);
  const glm::ivec2 first = glm::max(glm::round(from), 0.f);
  const glm::ivec2 end = glm::min(glm::round(to), Vector2(mask.GetWidth(), mask.GetHeight()));
  for (int y = first.y; y < end.y; y++) {
    for (int x = first.x; x < end.x; x++) {
      // Samples at pixel centres, measured from the unrounded edge, so that rounding the pixel
      // range does not shift the glyph.
      const Vector2 ratio = (Vector2(x, y) + .5f - from) / (to - from);
      const Vector2 uv = glm::mix(Vector2(texCoords[0], texCoords[1]), Vector2(texCoords[2], texCoords[3]), ratio);
      mask.SetPixel(x, y, {1, 1, 1, std::max(mask.GetPixel(x, y).a, glyphs.Sample(uv.x, uv.y).a)});
    }
  }
}

// Fixed cells would break up a cursive script, so its text is laid out with the font's metrics and copied as a whole.
void writeShapedText(std::u16string_view characters, const FontLayer& layer, glm::ivec2 pixels, bool stretchHeight,
                     const CopyGlyphs& copy) {
  const Row row = rowOf(characters, layer);
  const Vector2 size(row.bounds[2] - row.bounds[0], row.bounds[3] - row.bounds[1]);
  // Blank text ends here, before the division by its size.
  if (size.x <= 0 || size.y <= 0) return;
  constexpr float kMaxWidth = .92f;  // of the texture
  // A row of 400 by 100 units in 200 by 50 pixels gives 0.46 and 0.5. The smaller one keeps the
  // proportions; stretching uses 0.5 for the height alone.
  const Vector2 fittingScale = Vector2(pixels) * Vector2(kMaxWidth, 1) / size;
  const float evenScale = std::min(fittingScale.x, fittingScale.y);
  // The vertical scale is negative because layer units grow down while the mask's rows grow up.
  // The origin then puts the row's lower edge on pixel row 0.
  const Vector2 scale(evenScale, -(stretchHeight ? fittingScale.y : evenScale));
  const Vector2 origin =
      Vector2((float(pixels.x) - size.x * evenScale) / 2, 0) - Vector2(row.bounds[0], row.bounds[3]) * scale;

  const auto mask = Texture::Create("TextMask", pixels.x, pixels.y, Colour{1, 1, 1, 0});
  for (const auto& [glyph, rect] : row.glyphs)
    addToMask(*mask, toFloat4(origin, origin) + shuffle<0, 3, 2, 1>(rect, rect) * toFloat4(scale, scale),
              *layer.GetFontTexture(0)->m_Texture, glyph->GetTexCoords());
  // Copy samples at x / width. Half a pixel more hits the centre of each mask pixel, so the mask
  // is transferred one to one.
  const Vector2 halfPixel = .5f / Vector2(pixels);
  copy(*mask, Vector2(0), pixels, toFloat4(halfPixel, halfPixel + 1.f));
}

}  // namespace

bool TextToTexture::WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                              const Colour& fontColour, const Texture* background, Vector2 tiling,
                              bool colourIsMultiply) {
  // On failure the target is left untouched.
  const FontLayer* layer = firstLayerOf(fontName);
  if (!layer) return false;
  const int width = target.GetWidth(), height = target.GetHeight();
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) target.SetPixel(x, y, backgroundAt(background, tiling, target, x, y));

  BidiText characters;
  characters.SetText(text);
  const auto copy = [&](const Texture& glyphs, Vector2 topLeft, Vector2 bottomRight, Float4 uv) {
    Copy(target, glyphs, topLeft, bottomRight, {uv[0], uv[1]}, {uv[2], uv[3]}, fontColour, background, tiling,
         colourIsMultiply);
  };
  if (characters.IsBidirectional())
    writeShapedText(characters.GetVisualText(), *layer, {width, height}, stretchHeight, copy);
  else
    writeCells(characters.GetCharacters(), *layer, {width, height}, stretchHeight, copy);
  target.Apply();
  return true;
}

void TextToTexture::Copy(Texture& target, const Texture& glyphs, Vector2 topLeft, Vector2 bottomRight, Vector2 fromUV,
                         Vector2 toUV, const Colour& fontColour, const Texture* background, Vector2 tiling,
                         bool colourIsMultiply) {
  const auto blend = [&](int x, int y, float alpha) -> Colour {
    // Without a background, edges are hard: any coverage makes the pixel opaque, and none makes it
    // transparent.
    if (!background) return {fontColour.r, fontColour.g, fontColour.b, alpha > 0 ? 1.f : 0.f};
    // Reads the background again, not the target, so where two rectangles overlap the later one
    // replaces the earlier. Overlapping glyphs must therefore be merged in a mask first, as
    // writeShapedText does.
    const Colour under = backgroundAt(background, tiling, target, x, y);
    const Colour over{fontColour.r, fontColour.g, fontColour.b, alpha};
    return lerp(under, colourIsMultiply ? under * fontColour : over, alpha);
  };
  const Vector2 size = bottomRight - topLeft;
  const int left = toInt(topLeft.x), top = toInt(topLeft.y);
  // Clipping moves only the start of the loop. Offsets still count from the unclipped left edge,
  // so a glyph that begins at -1 loses its first column instead of shifting. An empty rectangle
  // never reaches the division by its size.
  for (int x = std::max(left, 0); x < target.GetWidth() && float(x - left) < size.x; x++) {
    for (int y = std::max(top, 0); y < target.GetHeight() && float(y - top) < size.y; y++) {
      const Vector2 uv = fromUV + (toUV - fromUV) * Vector2(x - left, y - top) / size;
      target.SetPixel(x, y, blend(x, y, glyphs.Sample(uv.x, uv.y).a));
    }
  }
}
