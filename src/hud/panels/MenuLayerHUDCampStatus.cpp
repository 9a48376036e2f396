#include "hud/panels/MenuLayerHUDCampStatus.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerHUDCampStatus::OpenMenu(Tab) {}
