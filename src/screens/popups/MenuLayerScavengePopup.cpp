#include "screens/popups/MenuLayerScavengePopup.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerScavengePopup::SetData(std::shared_ptr<const ResourceBundle>) {}
