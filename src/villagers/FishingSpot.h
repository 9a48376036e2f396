#pragma once
#include "world/Building.h"

// A place in the sea where fish are caught from the boat.
class FishingSpot : public Building {};
