#pragma once
#include "synthesis/Curve.h"
#include "synthesis/SoundRandom.h"

// A resonance of the vocal tract.
struct Formant {
  double hz, width, gain;
};

struct Call {
  double seconds;
  Curve hz;        // pitch over time
  Curve loudness;  // 0..1
  std::vector<Formant> throat;
  double edge = 1.0;                // how fast the harmonics fall off: 0.5 is shrill, 2 mild
  double breath = 0.05;             // the share of noise
  Curve rasp = {{0, 0}};            // pitch irregularity over time: 0.1 is husky, 0.5 a croak
  double quiverHz = 0, quiver = 0;  // rate and depth (0 to 1) of a tremolo
};

Signal sing(const Call& call, SoundRandom& random);

// A note of a small bird: a sine with slight noise and random pitch changes.
Signal chirp(double seconds, const Curve& hz, double strength, SoundRandom& random);
