#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// Rain: a veil of drops too many to count, and in front of it single ones on leaves, wood and puddles.
struct Rain {
  double veil, veilHz;       // loudness and colour of the distant drops
  double leafDrops, leafHz;  // taps a second and their pitch
  double puddles;            // plips a second
};

// One wave on the beach: it gathers, breaks and runs back through the pebbles. From afar only its low part arrives.
Signal wave(double seconds, double nearness, uint32_t seed);

// Waves that come one after another, now a big one, now a small one, all round the ring.
void addSurf(Stage& stage, int waves, double nearness, double gain, RandomSequence& random);

// A bubble under water. It rings at a pitch set by its size and rises a little as it comes up.
Signal bubble(double hz, double rise, double strength);

// Running water: many small bubbles of all sizes, the large ones rare and loud. `hz` is the voice of the water.
void addWater(Stage& stage, double perSecond, double hz, double spread, double gain, RandomSequence& random);

void addRain(Stage& stage, const Rain& rain, RandomSequence& random);
