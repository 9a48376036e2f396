#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// Adds a wood fire: the noise of flames, ticking embers, and `cracks` bursts of crackling wood per second.
void addFire(StereoBuffer& buffer, double cracks, SoundRandom& random);
