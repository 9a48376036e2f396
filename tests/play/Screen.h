#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Maths.h"

class MenuLayer;
class MenuOption;
class SVGEntity;

// What a player can see of the interface right now. Positions are pixels from the lower left, as touches have them.
//
// An entity is named as in its scene; "Row2/Title" is the entity "Title" below "Row2". While a popup shows, only the
// popup is searched.
class Screen {
 public:
  struct Button {
    MenuLayer* layer;
    MenuOption* option;
    int code;  // what a press puts into the mailbox
    Vector2 position;
  };
  // The buttons that are drawn, lie on the screen and within their list's window, and would take a touch.
  static std::vector<Button> GetButtons();
  static std::optional<Vector2> FindButton(int code);

  static SVGEntity* Find(std::string_view name);  // null unless it is drawn
  static bool Shows(std::string_view name) { return Find(name); }
  static std::optional<Vector2> PositionOf(std::string_view name);  // its centre
  static std::optional<Vector2> OriginOf(std::string_view name);    // the point that animations move
  static std::string Read(std::string_view name);  // a text as the player reads it; "" unless it is drawn
  static std::vector<std::string> ReadAll();
  static bool Says(std::string_view text);  // whether one of the texts reads exactly so
};
