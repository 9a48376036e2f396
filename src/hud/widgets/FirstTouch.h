#pragma once
#include "engine/base/Maths.h"

class MenuLayer;
class SVGEntity;

// The state of the first finger in this frame, for widgets that handle touches without a MenuOption.
struct FirstTouch {
  explicit FirstTouch(const MenuLayer& layer);

  bool IsAlone() const { return count == 1; }
  bool IsNew() const { return IsAlone() && began; }
  bool IsOn(SVGEntity& entity) const;

  int count = 0;           // of all fingers that are down
  bool began = false;      // in this frame
  bool hasLifted = false;  // any finger, in this frame; without it, a touch that is gone was cancelled
  Vector2 position;        // in the layer's scene
  Vector2 pixel{0};        // on the screen, from the lower left
};
