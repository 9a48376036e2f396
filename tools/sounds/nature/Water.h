#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// Rain consists of continuous noise for distant drops, and of single drops on leaves and in puddles.
struct Rain {
  double veil, veilHz;       // gain and centre frequency of the noise
  double leafDrops, leafHz;  // drops per second and their pitch
  double puddles;            // drops per second
};

// One wave on the beach, which rises, breaks and runs back. A low `nearness` leaves only the low frequencies.
Signal wave(double seconds, double nearness, uint32_t seed);

// Adds waves of varying size, evenly distributed over the whole loop.
void addSurf(StereoBuffer& buffer, int waves, double nearness, double gain, SoundRandom& random);

// An air bubble in water: a decaying sine whose pitch rises slightly.
Signal bubble(double hz, double rise, double strength);

// Running water, made of many bubbles. Large ones are rare and loud. `hz` is the average pitch.
void addWater(StereoBuffer& buffer, double perSecond, double hz, double spread, double gain, SoundRandom& random);

void addRain(StereoBuffer& buffer, const Rain& rain, SoundRandom& random);
