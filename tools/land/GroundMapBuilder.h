#pragma once
#include "Island.h"
#include "engine/ground/GroundMap.h"

// Builds the ground map of an island: paths, streams, the distance to the shore, and the sky visibility of low ground.
GroundMap buildGroundMap(const Island& island);
