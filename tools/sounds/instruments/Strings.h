#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

struct StringKind {
  double sustain;   // seconds until the fundamental has died away
  double dullness;  // how much faster high partials die
  double pluckAt;   // where the finger plucks, as a part of the length
  double finger;    // softness of the finger tip: highest frequency it excites, in hertz
};

constexpr StringKind kNylon{2.4, 1.6e-6, 0.15, 7500};
constexpr StringKind kNylonThumb{2.6, 2.0e-6, 0.24, 4200};
constexpr StringKind kBassString{2.8, 0.8e-5, 0.21, 1900};

// A plucked string: the pluck runs round a delay line and loses a little of its edge on every round.
Signal pluck(const StringKind& kind, double hz, double held, double strength, RandomSequence& random);

// The small wooden body that strings speak through: a handful of resonances added to the strings themselves.
void addBody(Stage& stage, std::initializer_list<double> resonances, double amount);

// Strums a chord written as its frets on the G, C, E and A string, downwards or upwards.
void strum(Stage& stage, double at, const char* frets, bool down, double held, double strength, RandomSequence& random);

void addUkuleleBody(Stage& stage);
