#pragma once
#include "core/framework/OrderedMap.h"

// How much of each resource the player lacks for the open quests and for the next production buildings and upgrades.
// Water and wood are excluded, since they are easy to get.
OrderedMap<int> findNeededResources();
