#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// A wood fire: flames that flutter, embers that tick, and wood that cracks in little runs, `cracks` times a second.
void addFire(Stage& stage, double cracks, RandomSequence& random);
