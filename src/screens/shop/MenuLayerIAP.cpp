#include "screens/shop/MenuLayerIAP.h"

// STAND-IN: neutral answers until this class is built.
Vector2 MenuLayerIAP::GetLastPressedButtonPosition() { return Vector2(0); }
