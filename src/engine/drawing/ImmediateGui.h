#pragma once
#include <memory>
#include <string_view>

#include "engine/base/Maths.h"

class GlyphSheet;
class Texture;

// An immediate-mode GUI for the developer menu, the splash and tests; it works before any menu exists. Call it from
// Component::OnGui. Coordinates are pixels from the TOP left. It draws over everything, lowest depth in front.
class ImmediateGui {
 public:
  enum Align { eUpperLeft, eUpperCentre, eUpperRight, eMiddleLeft, eMiddleCentre, eMiddleRight };

  static int GetWidth();  // of the window
  static int GetHeight();

  static void SetDepth(int depth);
  static void DrawTexture(const Rect& where, const std::shared_ptr<Texture>& texture, Colour colour = {});
  static void DrawFill(const Rect& where, Colour colour);
  // Uses the debug font unless another is given.
  static void DrawLabel(const Rect& where, std::string_view text, float fontSize, Align align = eUpperLeft,
                        Colour colour = {}, const GlyphSheet* font = nullptr);
  // True in the frame of a press. The first button that is hit takes the press.
  static bool DrawButton(const Rect& where, std::string_view text, float fontSize, bool wordWrap = false,
                         Colour tint = {});
  static Vector2 MeasureText(std::string_view text, float fontSize);

  // For the game loop: passes this frame's quads to the renderer, or discards them.
  static void Submit(bool isDrawn);
};
