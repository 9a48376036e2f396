#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/StereoBuffer.h"

// A hen's cluck. `surprise` (0 to 1) makes it higher and longer.
Signal cluck(double surprise, RandomSequence& random);

// A goat's bleat.
Signal bleat(double hz, double seconds, RandomSequence& random);

// A bee that approaches, hovers and leaves.
Signal bee(double hz, double seconds, RandomSequence& random);
