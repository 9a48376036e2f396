#include "hud/panels/MenuLayerHUDRepair.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerHUDRepair::ShowMenu(const Ref<Building>&, const std::string&) {}
