#pragma once
#include <string>
#include <string_view>

#include "engine/base/Maths.h"

class Texture;

// Writes words into the pixels of a texture, such as the name on the village sign.
class TextToTexture {
 public:
  // In the first layer of a font, in one line over the whole width. The background, if there is one, is repeated over
  // the texture; `colourIsMultiply` darkens it like a brand in wood, otherwise the colour lies on top. False, with the
  // texture unchanged, without such a font.
  static bool WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                        const Colour& fontColour, const Texture* background, Vector2 tiling, bool colourIsMultiply);
  // One letter: stretches the part of `letters` between two corners over the pixels between two others. What falls
  // outside the target is left out.
  static void Copy(Texture& target, const Texture& letters, Vector2 topLeft, Vector2 bottomRight, Vector2 fromUV,
                   Vector2 toUV, const Colour& fontColour, const Texture* background, Vector2 tiling,
                   bool colourIsMultiply);
};
