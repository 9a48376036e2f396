#pragma once
#include <string>
#include <string_view>

#include "engine/base/Maths.h"

class Texture;

// Renders text into the pixels of a texture, such as the name on the village sign.
class TextToTexture {
 public:
  // Draws one line across the whole width with the font's first layer. The background, if any, is tiled. With
  // `colourIsMultiply` the colour multiplies the background; otherwise it is drawn on top. Returns false and leaves the
  // texture unchanged when the font is missing.
  static bool WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                        const Colour& fontColour, const Texture* background, Vector2 tiling, bool colourIsMultiply);
  // Blits one glyph, stretching a rectangle of `glyphs` over a rectangle of the target, clipped to the target.
  static void Copy(Texture& target, const Texture& glyphs, Vector2 topLeft, Vector2 bottomRight, Vector2 fromUV,
                   Vector2 toUV, const Colour& fontColour, const Texture* background, Vector2 tiling,
                   bool colourIsMultiply);
};
