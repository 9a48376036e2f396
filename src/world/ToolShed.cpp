#include "world/ToolShed.h"

#include "screens/HUDPanels.h"

void ToolShed::ShowWhenSelected() {
  if (ShowRepairMenu(false, "ToolShed")) return;
  MenuLayerHUDStoreHouse::SetMode(MenuLayerHUDStoreHouse::eTools);
  StartPage("ToolShed", true);
}
