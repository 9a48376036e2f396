#pragma once
#include <string_view>
#include <vector>

#include "hud/MenuLayerHUDBase.h"

class Building;

// The base of the panels that slide in beside the island. A panel belongs to the building that was selected when it
// opened, and closes when that building is deselected or dragged.
class MenuLayerSlideOutMenu : public MenuLayerHUDBase {
 public:
  bool Instance() override;
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

  // Deselects the panel's building, unless another one was selected meanwhile, and starts that page.
  void CloseMenu(std::string_view nextMenu);

  // Whether the finger is on the panel of the current page. Layers that lie under a panel leave such a touch alone.
  static bool IsTouchOnOpenPanel();
  static bool IsPanelOpenFor(const Ref<Building>& building);  // the current page has a panel that belongs to it

 protected:
  Ref<Building> m_InstigatingBuilding;

 private:
  bool Covers(Vector2 point) const;

  std::vector<SVGEntity*> m_Frames;  // the backgrounds, which together make up the panel's area
  bool m_ExitSFX = false;            // has been played for this exit
};
