#pragma once
#include "Island.h"
#include "engine/ground/GroundMap.h"

// Paints the ground map of an island: its paths and streams, its shore, and the shade that high ground throws on low
// ground.
GroundMap paintGround(const Island& island);
