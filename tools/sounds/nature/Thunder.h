#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// Thunder the way it happens: the whole flash claps at once, but its pieces arrive one after another, first the near
// foot, then the far end, and the longer a clap was on its way, the duller it is.
Stage thunder(double seconds, double nearest, double farthest, RandomSequence& random);
