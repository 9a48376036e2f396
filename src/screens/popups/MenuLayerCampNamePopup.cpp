#include "screens/popups/MenuLayerCampNamePopup.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerCampNamePopup::ShowPopup(const Ref<VillageSign>&) {}
