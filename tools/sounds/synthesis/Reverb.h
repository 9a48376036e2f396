#pragma once
#include "synthesis/StereoBuffer.h"

// Adds reverb. `seconds` is the decay time, `brightness` the cutoff frequency of the reflections in hertz, and `wet`
// their gain.
void addReverb(StereoBuffer& buffer, double seconds, double brightness, double wet);
