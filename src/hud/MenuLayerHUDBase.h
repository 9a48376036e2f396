#pragma once
#include <utility>
#include <vector>

#include "Kiv/Menus/MenuLayer.h"
#include "Kiv/Menus/PopupDimmer.h"

// The base of the layers that lie over the island. It fades the whole layer in and out when its scene has no animation
// for that, fades single entities, dims the layer under popups and the letterbox, and keeps a touch on one of its
// buttons away from the world camera.
class MenuLayerHUDBase : public MenuLayer {
 public:
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;
  bool Animate() override;

  // With `fade` the change takes a quarter of a second. From then on the entity's opacity is written every frame, so
  // nothing else may animate it.
  void SetEntityVisibilty(SVGEntity* entity, bool visible, bool fade);

  // Whether the finger is on one of this layer's controls, which shield the layers below from it.
  virtual bool IsTouchOnControl();
  // Both of these run in every frame, so they add to a list that keeps its memory. The areas are in scene units.
  using Areas = std::vector<SVGEntity::Bounds>;
  // Where its buttons hide the island. The bubbles over the island make way for them.
  virtual void AddCoveredAreas(Areas& areas) const;
  // Where the panels of the current page hide the island, also while they slide in or out. Bubbles disappear behind a
  // panel together with their buildings, and a name is hidden as soon as a panel covers a part of it.
  static void AddPanelAreas(Areas& areas);

  static void PlayTouchAudio();  // the press and release sounds of a card
  // Grows from 0 to 1.3 and settles at 1 as `ratio` goes from 0 to 1.
  static float GetScalePop(float ratio);

 protected:
  virtual void ModifyOpacityForPopups();  // sets m_PopupOpacity
  // Whether the mouse begins to zoom or to turn the island, which a menu under the pointer prevents.
  static bool IsMouseGestureStarting();
  // Whether the letterbox hides this layer, the finger is on something in front of it, or the touch is a stray click.
  // Such a touch presses none of its buttons.
  virtual bool IsTouchCovered();
  bool IsOnPanel(Vector2 point) const;

  SVGEntity* m_Root = nullptr;
  bool m_AutoConsumeTouch = true;
  bool m_PopupsModifyOpacity = true;
  PopupDimmer m_Dimmer;
  float m_PopupOpacity = 1;  // the result of the fade for popups
  bool m_AutoFadeEnabled = false;
  float m_AutoFadeRatio = 0, m_AutoFadeTarget = 0;

 private:
  void FadeEntities(float step);

  std::vector<std::pair<SVGEntity*, bool>> m_VisibilityFadeTargets;  // with the wanted visibility
  std::vector<SVGEntity*> m_Frames;                                  // the backgrounds of its panels
};
