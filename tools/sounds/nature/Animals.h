#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// A hen's cluck. `surprise` (0 to 1) makes it higher and longer.
Signal cluck(double surprise, SoundRandom& random);

// A goat's bleat.
Signal bleat(double hz, double seconds, SoundRandom& random);

// A bee that approaches, hovers and leaves.
Signal bee(double hz, double seconds, SoundRandom& random);
