#include "Kiv/SVG/TextToTexture.h"

#include <algorithm>
#include <cmath>

#include "Kiv/SVG/FontResource.h"
#include "core/framework/Debug.h"
#include "engine/drawing/Texture.h"
#include "engine/files/Codecs.h"

namespace {

Colour backgroundAt(const TextToTexture::Background& background, const Texture& target, int x, int y) {
  if (!background.texture) return {0, 0, 0, 0};
  const auto repeated = [](float at) { return at - std::floor(at); };
  return background.texture->Sample(repeated(float(x) / float(target.GetWidth()) * background.tiling.x),
                                    repeated(float(y) / float(target.GetHeight()) * background.tiling.y));
}

// Letters keep clear of each other for as long as half of the width is left for them.
int gapFor(int letters, int width) { return std::clamp(width / 2 / letters, 1, 10); }

struct GlyphCopier {
  Texture& target;
  const Texture& letters;
  const Colour& colour;
  const TextToTexture::Background& background;

  // Draws one letter between two places across, from the bottom up to `height`.
  void Copy(const GlyphSheet::Glyph& glyph, float left, float right, int height) const {
    const int first = int(left), width = int(std::ceil(right - left));
    for (int x = std::max(first, 0); x < std::min(first + width, target.GetWidth()); x++) {
      for (int y = 0; y < std::min(height, target.GetHeight()); y++) {
        const float u = glyph.u + glyph.du * float(x - first) / (right - left);
        const float v = 1 - glyph.v - glyph.dv * (1 - float(y) / float(height));
        target.SetPixel(x, y, Mix(letters.Sample(u, v).a, x, y));
      }
    }
  }

  Colour Mix(float ink, int x, int y) const {
    if (!background.texture) return {colour.r, colour.g, colour.b, ink > 0 ? 1.f : 0.f};
    const Colour under = backgroundAt(background, target, x, y);
    return lerp(under, background.multiply ? under * colour : Colour{colour.r, colour.g, colour.b, ink}, ink);
  }
};

}  // namespace

bool TextToTexture::WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                              const Colour& fontColour, const Background& background) {
  FontManager* fonts = FontManager::Instance();
  if (!fonts) {
    Kiv::Debug::LogError("TextToTexture.WriteText  font manager not ready");
    return false;
  }
  const FontResource* font = fonts->LoadFont(fontName);
  if (!font) {
    Kiv::Debug::LogError("TextToTexture.WriteText cant find font:", fontName);
    return false;
  }
  const auto* material = font->NumLayers() > 0 ? font->GetLayer(0).GetFontTexture(0).get() : nullptr;
  if (!material || !material->m_Texture) {
    Kiv::Debug::LogError(
        "TextToTexture.WriteText font must have atleast one layer , only the first layer will be used");
    return false;
  }

  const int width = target.GetWidth(), height = target.GetHeight();
  for (int y = 0; y < height; y++)
    for (int x = 0; x < width; x++) target.SetPixel(x, y, backgroundAt(background, target, x, y));

  const std::u16string letters = toUtf16(text);
  if (const int count = int(letters.size())) {
    const int gap = gapFor(count, width);
    const int size = std::min(height, std::max((width - count * gap) / count, 0));
    const GlyphCopier copier{target, *material->m_Texture, fontColour, background};
    float x = float((width - count * size - count * gap) / 2);
    for (char16_t c : letters) {
      const GlyphSheet::Glyph* glyph = c == u' ' || c == u'\u00A0' ? nullptr : font->GetLayer(0).FindEntry(c);
      if (glyph && size > 0) {
        constexpr float kFullWidth = 150;  // of a letter that takes its whole cell
        const float share = std::clamp(float(glyph->width) / kFullWidth, .1f, 1.f);
        const float margin = float(size) * (1 - share) / 2 - 1;
        copier.Copy(*glyph, x + margin, x + float(size) - margin, stretchHeight ? height : size);
      }
      x += float(size + gap);
    }
  }
  target.Apply();
  return true;
}
