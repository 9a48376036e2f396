#pragma once
#include "Island.h"
#include "engine/ground/LandFile.h"

// Makes the parts of a land file that are drawn. The ground map has to be painted first.
void addLand(const Island& island, LandFile& file);        // the sheet, sorted into patches
void addClosedLand(const Island& island, LandFile& file);  // banks of cloud over closed land
