#pragma once
#include "instruments/Score.h"
#include "synthesis/Signal.h"
#include "synthesis/SoundRandom.h"

// A whistled line in one go: notes slide into each other, long ones begin to quiver, and there is air around the tone.
Signal whistle(const std::vector<Note>& line, const Tempo& tempo, double seconds, SoundRandom& random);
