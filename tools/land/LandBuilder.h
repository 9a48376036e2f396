#pragma once
#include "Island.h"
#include "engine/ground/LandFile.h"

// These write the visible parts of a land file. They need its ground map.
void addLand(const Island& island, LandFile& file);        // the terrain mesh, in patches
void addClosedLand(const Island& island, LandFile& file);  // the fog of war
