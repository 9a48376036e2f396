#include "hud/panels/MenuLayerHUDStoreHouse.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerHUDStoreHouse::SetMode(Display) {}
