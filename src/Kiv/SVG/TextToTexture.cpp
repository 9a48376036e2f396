/*
 * Lays out a line of text in equal square cells and copies the picture of each letter from the
 * font's texture into the target. WriteText finds the font, fills the target with the background
 * or with clear pixels, and has ReadingOrder decide which letter stands in which cell. Copy then
 * scales each letter into its place and mixes it with the background by the letter's alpha.
 */
#include "Kiv/SVG/TextToTexture.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/FontResource.h"
#include "Kiv/SVG/ReadingOrder.h"
#include "core/framework/Debug.h"
#include "engine/drawing/Texture.h"

namespace {

Colour backgroundAt(const Texture* background, Vector2 tiling, const Texture& target, int x, int y) {
  if (!background) return {0, 0, 0, 0};
  // The fraction makes the picture repeat: with a target 100 wide and a tiling of 2, x = 75 gives
  // 1.5 and so samples at .5.
  const Vector2 at = glm::fract(Vector2(x, y) / Vector2(target.GetWidth(), target.GetHeight()) * tiling);
  return background->Sample(at.x, at.y);
}

// Null, with the reason in the log, when there is nothing to write with.
const FontLayer* firstLayerOf(const std::string& fontName) {
  FontManager* fonts = FontManager::Instance();
  const FontResource* font = fonts ? fonts->LoadFont(fontName) : nullptr;
  // Each lookup runs only when the one before succeeded. The last message below therefore also
  // covers a first layer that has no picture.
  const Material* picture = font && font->NumLayers() > 0 ? font->GetLayer(0).GetFontTexture(0).get() : nullptr;
  if (picture && picture->m_Texture) return &font->GetLayer(0);
  if (!fonts)
    Kiv::Debug::LogError("TextToTexture.WriteText  font manager not ready");
  else if (!font)
    Kiv::Debug::LogError("TextToTexture.WriteText cant find font:", fontName);
  else
    Kiv::Debug::LogError(
        "TextToTexture.WriteText font must have atleast one layer , only the first layer will be used");
  return nullptr;
}

// A square for each letter, in a row in the middle of the texture; in pixels.
struct Cells {
  int left, size, step;
};

// Letters keep clear of each other for as long as half of the width is left for them.
Cells cellsFor(int letters, int width, int height) {
  // Eight letters on 256 by 16 pixels have room 16, so the gap is 10; the size is held to the
  // height, 16, the step is 26 and the row starts at 24. With less than two pixels of width for
  // each letter the size becomes 0, and WriteText draws none. `letters` must be at least 1, as it
  // is a divisor.
  constexpr int kWidestGap = 10;
  const int room = width / 2 / letters, gap = std::clamp(room, 1, kWidestGap);
  const int size = std::clamp((width - letters * gap) / letters, 0, height);
  return {(width - letters * (size + gap)) / 2, size, room < 1 ? size : size + gap};
}

}  // namespace

bool TextToTexture::WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                              const Colour& fontColour, const Texture* background, Vector2 tiling,
                              bool colourIsMultiply) {
  const FontLayer* layer = firstLayerOf(fontName);
  if (!layer) return false;
  const int width = target.GetWidth(), height = target.GetHeight();
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) target.SetPixel(x, y, backgroundAt(background, tiling, target, x, y));

  ReadingOrder words;
  words.Read(text);
  const std::span<const int> order = words.Arrange(0, words.GetLetters().size());
  // An empty text counts as one letter to avoid dividing by zero; the target still gets its
  // background.
  const Cells cells = cellsFor(std::max(int(order.size()), 1), width, height);
  for (size_t i = 0; i < order.size() && cells.size > 0; i++) {
    const char16_t c = words.GetLetters()[size_t(order[i])];
    // A space, or a letter that the font lacks, leaves its cell empty but still takes up its
    // place.
    const FontEntry* letter = c == u' ' || c == u'\u00A0' ? nullptr : layer->FindEntry(c);
    if (!letter) continue;
    constexpr float kFullWidth = 150;  // of a letter that takes its whole cell
    // A letter 75 wide has a share of .5. In a cell of 40 its margin is 9, so it is drawn 22
    // pixels wide in the middle. At full share the margin is -1, and the letter reaches one pixel
    // beyond the cell on both sides.
    const float share = std::clamp(float(letter->GetWidth()) / kFullWidth, .1f, 1.f);
    const float x = float(cells.left + int(i) * cells.step), size = float(cells.size);
    const float margin = size * (1 - share) / 2 - 1;
    const Four picture = letter->GetPicture();
    Copy(target, *layer->GetFontTexture(0)->m_Texture, {x + margin, 0},
         {x + size - margin, stretchHeight ? float(height) : size}, {picture[0], picture[1]}, {picture[2], picture[3]},
         fontColour, background, tiling, colourIsMultiply);
  }
  target.Apply();
  return true;
}

void TextToTexture::Copy(Texture& target, const Texture& letters, Vector2 topLeft, Vector2 bottomRight, Vector2 fromUV,
                         Vector2 toUV, const Colour& fontColour, const Texture* background, Vector2 tiling,
                         bool colourIsMultiply) {
  const auto inked = [&](int x, int y, float ink) -> Colour {
    // Without a background there is nothing to blend with, so a pixel with any ink becomes fully
    // opaque.
    if (!background) return {fontColour.r, fontColour.g, fontColour.b, ink > 0 ? 1.f : 0.f};
    const Colour under = backgroundAt(background, tiling, target, x, y);
    const Colour over{fontColour.r, fontColour.g, fontColour.b, ink};
    return lerp(under, colourIsMultiply ? under * fontColour : over, ink);
  };
  const Vector2 size = bottomRight - topLeft;
  const int left = toInt(topLeft.x), top = toInt(topLeft.y);
  // Starts inside the target but measures from the true left edge, so a letter that is cut off
  // keeps its scale. The loop runs only for a positive size, so the division below never meets a
  // zero.
  for (int x = std::max(left, 0); x < target.GetWidth() && float(x - left) < size.x; x++) {
    for (int y = std::max(top, 0); y < target.GetHeight() && float(y - top) < size.y; y++) {
      const Vector2 uv = fromUV + (toUV - fromUV) * Vector2(x - left, y - top) / size;
      target.SetPixel(x, y, inked(x, y, letters.Sample(uv.x, uv.y).a));
    }
  }
}
