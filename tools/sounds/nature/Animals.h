#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// "Bok": a short rattle deep in the throat. `surprise` (0..1) lifts and stretches it to a "gaaak".
Signal cluck(double surprise, RandomSequence& random);

// "Meh-eh-eh": every "eh" is a push of its own.
Signal bleat(double hz, double seconds, RandomSequence& random);

// A bee on its way: it comes, hovers a moment at a flower and leaves.
Signal bee(double hz, double seconds, RandomSequence& random);
