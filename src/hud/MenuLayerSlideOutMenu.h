#pragma once
#include <string_view>

#include "hud/MenuLayerHUDBase.h"

class Building;

// The base of the panels that slide in beside the island. A panel belongs to the building that was selected when it
// opened, and closes when that building is deselected or dragged.
class MenuLayerSlideOutMenu : public MenuLayerHUDBase {
 public:
  void EnterPage() override;
  bool ExitPage(eMenuAction action) override;
  void Process() override;

  // Deselects the panel's building, unless another one was selected meanwhile, and starts that page.
  void CloseMenu(std::string_view nextMenu);

  // Whether the finger is on the panel of the current page. Layers behind the panel ignore such a touch.
  static bool IsTouchOnOpenPanel();
  static bool IsPanelOpenFor(const Ref<Building>& building);  // the current page has a panel that belongs to it

 protected:
  // Called when the panel's building has reached another level while the panel is open.
  virtual void OnNewLevel() {}

  Ref<Building> m_InstigatingBuilding;

 private:
  int m_BuildingLevel = 0;
  bool m_ExitSFX = false;  // the sound of this exit has been played
};
