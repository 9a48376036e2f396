#pragma once
#include "Kiv/Menus/MenuLayerMessageBox.h"

// A popup without behaviour of its own. A menu list can name it to try out a new scene before its class exists.
class MenuLayerTemplatePopup : public MenuLayerMessageBox {};
