#pragma once
#include <memory>
#include <string_view>

#include "engine/base/Maths.h"

class GlyphSheet;
class Texture;

// Drawing for the developer menu, the splash and test pictures: works before any menu exists. Call from
// Component::OnGui. Pixels from the TOP left; drawn over everything, lowest depth in front.
class ImmediateGui {
 public:
  enum Align { eUpperLeft, eUpperCentre, eUpperRight, eMiddleLeft, eMiddleCentre, eMiddleRight };

  static int GetWidth();  // of the window
  static int GetHeight();

  static void SetDepth(int depth);
  static void DrawTexture(const Rect& where, const std::shared_ptr<Texture>& texture, Colour colour = {});
  static void DrawFill(const Rect& where, Colour colour);
  // In the developer's letters unless others are given.
  static void DrawLabel(const Rect& where, std::string_view text, float fontSize, Align align = eUpperLeft,
                        Colour colour = {}, const GlyphSheet* letters = nullptr);
  // True in the frame of a press. The first button that is hit takes the press.
  static bool DrawButton(const Rect& where, std::string_view text, float fontSize, bool wordWrap = false,
                         Colour tint = {});
  static Vector2 MeasureText(std::string_view text, float fontSize);

  // For the frame loop: hands everything of this frame on to the renderer, or forgets it.
  static void Submit(bool isDrawn);
};
