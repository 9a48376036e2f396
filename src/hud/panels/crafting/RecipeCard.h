#pragma once
#include "engine/base/Maths.h"
#include "hud/widgets/Pulse.h"

class CraftingData;
class SVGEntity;
class SVGImage;
class SVGText;

// One recipe in the crafting panel's list: what it makes, how many and how long it takes, or why it is locked. Its icon
// can pulse to draw the player's attention.
class RecipeCard {
 public:
  void SetMenuData(SVGEntity& root);
  void SetRecipe(const CraftingData& recipe);  // for the selected building
  void SetVisible(bool isVisible);
  void SetPosition(Vector2 pos);

  void SetPulsing(bool shouldPulse);
  void Process();  // advances the pulse

  SVGEntity* m_Root = nullptr;
  SVGImage* m_Image = nullptr;
  bool m_IsLocked = false;  // it cannot be picked up

 private:
  SVGText *m_Title = nullptr, *m_Time = nullptr, *m_Qty = nullptr, *m_LockReason = nullptr;
  bool m_IsPulsingImage = false;
  Pulse m_Pulse;
  float m_PulseDefault = 1, m_PulseMax = .75f, m_PulseMin = .65f;  // scales of the icon
};
