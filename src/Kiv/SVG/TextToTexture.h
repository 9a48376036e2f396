#pragma once
#include <string>
#include <string_view>

#include "engine/base/Maths.h"

class Texture;

// Writes words into the pixels of a texture, such as the name on the village sign.
class TextToTexture {
 public:
  // What the words stand on: a picture, repeated over the texture. `multiply` darkens it like a brand in wood;
  // otherwise the colour lies on top.
  struct Background {
    const Texture* texture = nullptr;
    Vector2 tiling{1};
    bool multiply = false;
  };
  // In the first layer of a font, in one line over the whole width. False, with the texture unchanged, without such a
  // font.
  static bool WriteText(std::string_view text, Texture& target, const std::string& fontName, bool stretchHeight,
                        const Colour& fontColour, const Background& background);
};
