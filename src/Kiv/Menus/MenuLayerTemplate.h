#pragma once
#include "Kiv/Menus/MenuLayer.h"

// A layer without behaviour of its own. A menu list can name it to try out a new scene before its class exists.
class MenuLayerTemplate : public MenuLayer {};
