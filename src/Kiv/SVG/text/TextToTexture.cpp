#include "Kiv/SVG/text/TextToTexture.h"

#include <algorithm>
#include <cmath>
#include <functional>

#include "Kiv/SVG/text/FontResource.h"
#include "Kiv/SVG/text/ReadingOrder.h"
#include "core/framework/debug/Debug.h"
#include "engine/drawing/textures/Texture.h"

namespace {

Colour backgroundAt(const Texture* background, Vector2 tiling, const Texture& target, int x, int y) {
  if (!background) return {0, 0, 0, 0};
  const Vector2 at = glm::fract(Vector2(x, y) / Vector2(target.GetWidth(), target.GetHeight()) * tiling);
  return background->Sample(at.x, at.y);
}

// Null, with the reason in the log, when there is nothing to write with.
const FontLayer* firstLayerOf(const std::string& fontName) {
  FontManager* fonts = FontManager::Instance();
  const FontResource* font = fonts ? fonts->LoadFont(fontName) : nullptr;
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
  constexpr int kWidestGap = 10;
  const int room = width / 2 / letters, gap = std::clamp(room, 1, kWidestGap);
  const int size = std::clamp((width - letters * gap) / letters, 0, height);
  return {(width - letters * (size + gap)) / 2, size, room < 1 ? size : size + gap};
}

bool isBlank(char16_t c) { return c == u' ' || c == u'\u00A0'; }

// Stretches a rectangle of a glyph texture over a rectangle of pixels.
using CopyLetters = std::function<void(const Texture& letters, Vector2 topLeft, Vector2 bottomRight, Float4 part)>;

void writeInCells(std::u16string_view words, const FontLayer& layer, glm::ivec2 room, bool stretchHeight,
                  const CopyLetters& copy) {
  const Cells cells = cellsFor(std::max(int(words.size()), 1), room.x, room.y);
  for (size_t i = 0; i < words.size() && cells.size > 0; i++) {
    const FontEntry* letter = isBlank(words[i]) ? nullptr : layer.FindEntry(words[i]);
    if (!letter) continue;
    constexpr float kFullWidth = 150;  // of a letter that takes its whole cell
    const float share = std::clamp(float(letter->GetWidth()) / kFullWidth, .1f, 1.f);
    const float x = float(cells.left + int(i) * cells.step), size = float(cells.size);
    const float margin = size * (1 - share) / 2 - 1;
    copy(*layer.GetFontTexture(0)->m_Texture, {x + margin, 0},
         {x + size - margin, stretchHeight ? float(room.y) : size}, letter->GetTexture());
  }
}

// A row of laid-out glyphs, in layer units; y grows down.
struct Row {
  std::vector<std::pair<const FontEntry*, Float4>> letters;  // with their rectangles
  Float4 bounds{};
};

Row rowOf(std::u16string_view words, const FontLayer& layer) {
  Row row;
  Float4 pen{};
  for (const char16_t c : words) {
    if (isBlank(c)) {
      pen += Float4{1, 0, 1, 0} * layer.GetSpaceWidth();
    } else if (const FontEntry* letter = layer.FindEntry(c)) {
      const Float4 place = pen + letter->GetPlace();
      row.bounds =
          row.letters.empty() ? place : pick<0, 1, 6, 7>(lowest(row.bounds, place), highest(row.bounds, place));
      row.letters.emplace_back(letter, place);
      pen += letter->GetAdvance();
    }
  }
  return row;
}

// Adds a glyph in a rectangle (left, lower, right, upper) without erasing the glyphs that it overlaps.
void addInk(Texture& ink, Float4 place, const Texture& letters, Float4 part) {
  const Vector2 from(place[0], place[1]), to(place[2], place[3]);
  const glm::ivec2 first = glm::max(glm::round(from), 0.f);
  const glm::ivec2 end = glm::min(glm::round(to), Vector2(ink.GetWidth(), ink.GetHeight()));
  for (int y = first.y; y < end.y; y++) {
    for (int x = first.x; x < end.x; x++) {
      const Vector2 share = (Vector2(x, y) + .5f - from) / (to - from);
      const Vector2 uv = glm::mix(Vector2(part[0], part[1]), Vector2(part[2], part[3]), share);
      ink.SetPixel(x, y, {1, 1, 1, std::max(ink.GetPixel(x, y).a, letters.Sample(uv.x, uv.y).a)});
    }
  }
}

// Fixed cells would break up a cursive script, so its text is laid out with the font's metrics and copied as a whole.
void writeJoined(std::u16string_view words, const FontLayer& layer, glm::ivec2 room, bool stretchHeight,
                 const CopyLetters& copy) {
  const Row row = rowOf(words, layer);
  const Vector2 size(row.bounds[2] - row.bounds[0], row.bounds[3] - row.bounds[1]);
  if (size.x <= 0 || size.y <= 0) return;
  constexpr float kWidest = .92f;  // share of the texture
  const Vector2 most = Vector2(room) * Vector2(kWidest, 1) / size;
  const float across = std::min(most.x, most.y);
  const Vector2 scale(across, -(stretchHeight ? most.y : across));
  const Vector2 origin =
      Vector2((float(room.x) - size.x * across) / 2, 0) - Vector2(row.bounds[0], row.bounds[3]) * scale;

  const auto ink = Texture::Create("Words", room.x, room.y, Colour{1, 1, 1, 0});
  for (const auto& [letter, place] : row.letters)
    addInk(*ink, toFloat4(origin, origin) + pick<0, 3, 2, 1>(place, place) * toFloat4(scale, scale),
           *layer.GetFontTexture(0)->m_Texture, letter->GetTexture());
  const Vector2 halfPixel = .5f / Vector2(room);
  copy(*ink, Vector2(0), room, toFloat4(halfPixel, halfPixel + 1.f));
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
  const auto copy = [&](const Texture& letters, Vector2 topLeft, Vector2 bottomRight, Float4 part) {
    Copy(target, letters, topLeft, bottomRight, {part[0], part[1]}, {part[2], part[3]}, fontColour, background, tiling,
         colourIsMultiply);
  };
  if (words.IsNeeded())
    writeJoined(words.GetAsSeen(), *layer, {width, height}, stretchHeight, copy);
  else
    writeInCells(words.GetLetters(), *layer, {width, height}, stretchHeight, copy);
  target.Apply();
  return true;
}

void TextToTexture::Copy(Texture& target, const Texture& letters, Vector2 topLeft, Vector2 bottomRight, Vector2 fromUV,
                         Vector2 toUV, const Colour& fontColour, const Texture* background, Vector2 tiling,
                         bool colourIsMultiply) {
  const auto inked = [&](int x, int y, float ink) -> Colour {
    if (!background) return {fontColour.r, fontColour.g, fontColour.b, ink > 0 ? 1.f : 0.f};
    const Colour under = backgroundAt(background, tiling, target, x, y);
    const Colour over{fontColour.r, fontColour.g, fontColour.b, ink};
    return lerp(under, colourIsMultiply ? under * fontColour : over, ink);
  };
  const Vector2 size = bottomRight - topLeft;
  const int left = toInt(topLeft.x), top = toInt(topLeft.y);
  for (int x = std::max(left, 0); x < target.GetWidth() && float(x - left) < size.x; x++) {
    for (int y = std::max(top, 0); y < target.GetHeight() && float(y - top) < size.y; y++) {
      const Vector2 uv = fromUV + (toUV - fromUV) * Vector2(x - left, y - top) / size;
      target.SetPixel(x, y, inked(x, y, letters.Sample(uv.x, uv.y).a));
    }
  }
}
