#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

struct StringKind {
  double sustain;   // seconds until the fundamental has decayed
  double dullness;  // how much faster high partials decay
  double pluckAt;   // where the string is plucked, as a fraction of its length
  double finger;    // softness of the finger tip: highest frequency it excites, in hertz
};

constexpr StringKind kNylon{2.4, 1.6e-6, 0.15, 7500};
constexpr StringKind kNylonThumb{2.6, 2.0e-6, 0.24, 4200};
constexpr StringKind kBassString{2.8, 0.8e-5, 0.21, 1900};

// A plucked string, simulated by a delay line with a low-pass filter in its feedback loop.
Signal pluck(const StringKind& kind, double hz, double held, double strength, SoundRandom& random);

// Adds the resonances of an instrument's wooden body.
void addBody(StereoBuffer& buffer, std::initializer_list<double> resonances, double amount);

// The pitch of a string in a ukulele chord, which is written as its frets on the G, C, E and A string: "0003".
double ukuleleHz(const char* frets, int string);
// Strums a chord downwards or upwards.
void strum(StereoBuffer& buffer, double at, const char* frets, bool down, double held, double strength,
           SoundRandom& random);

void addUkuleleBody(StereoBuffer& buffer);
