#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// Simulates thunder: all segments of a lightning bolt produce a shock wave at once, and each arrives after a delay that
// depends on its distance in metres. Distant ones lose their high frequencies.
StereoBuffer thunder(double seconds, double nearest, double farthest, SoundRandom& random);
