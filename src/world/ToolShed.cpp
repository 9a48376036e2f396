/*
 * Opens the tools page on selection, unless ShowRepairMenu returns true and ends the call.
 */
#include "world/ToolShed.h"

#include "hud/panels/MenuLayerHUDStoreHouse.h"
#include "screens/Pages.h"

void ToolShed::ShowWhenSelected() {
  if (ShowRepairMenu(false, "ToolShed")) return;
  MenuLayerHUDStoreHouse::SetMode(MenuLayerHUDStoreHouse::eTools);
  startPage(Page::ToolShed, true);
}
