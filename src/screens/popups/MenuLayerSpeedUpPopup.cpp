#include "screens/popups/MenuLayerSpeedUpPopup.h"

// STAND-IN: neutral answers until this class is built.
void MenuLayerSpeedUpPopup::SetData(SpeedUpConfirmDelegate, SpeedUpActionTimeLeftDelegate, std::string) {}
