#include "hud/panels/MenuLayerHUDLevelUp.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerHUDLevelUp::SetRewards(const ResourceBundle&) {}
bool MenuLayerHUDLevelUp::IsShowing() { return false; }
