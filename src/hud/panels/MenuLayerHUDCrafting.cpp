#include "hud/panels/MenuLayerHUDCrafting.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerHUDCrafting::SetHintMenuItem(const std::string&) {}
void MenuLayerHUDCrafting::TagRefreshNeeded() {}
