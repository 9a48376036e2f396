#pragma once
#include "synthesis/Curve.h"
#include "synthesis/RandomSequence.h"

// A throat strengthens what lies near these frequencies.
struct Formant {
  double hz, width, gain;
};

struct Call {
  double seconds;
  Curve hz;        // pitch over time
  Curve loudness;  // 0..1
  std::vector<Formant> throat;
  double edge = 1.0;                // 0.5 shrill, 1 full, 2 mild
  double breath = 0.05;             // air beside the tone
  Curve rasp = {{0, 0}};            // how far the reed loses its beat, over time: 0.1 husky, 0.5 a croak
  double quiverHz = 0, quiver = 0;  // a goat cannot hold a note: beats a second and how deep, 0..1
};

Signal sing(const Call& call, RandomSequence& random);

// A small bird's note: almost a pure whistle, but never straight and never quite clean.
Signal chirp(double seconds, const Curve& hz, double strength, RandomSequence& random);
