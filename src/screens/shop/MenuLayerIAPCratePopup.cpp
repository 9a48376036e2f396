#include "screens/shop/MenuLayerIAPCratePopup.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerIAPCratePopup::SetData(std::shared_ptr<const ResourceBundle>, OnClaimed) {}
