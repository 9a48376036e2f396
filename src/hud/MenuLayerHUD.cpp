#include "hud/MenuLayerHUD.h"

// STAND-IN: neutral answers until this class is built.
bool MenuLayerHUD::s_ShowCompassAndWeather = false;
