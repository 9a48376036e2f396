#pragma once
#include "synthesis/SoundRandom.h"
#include "synthesis/StereoBuffer.h"

// A partial of a struck object: its frequency as a multiple of the lowest one, its gain, and its decay time for an
// object tuned to 440 Hz. Objects with a higher pitch decay faster.
struct Partial {
  double ratio, gain, seconds;
};
using Material = std::vector<Partial>;

inline const Material kWood{{1, 1, .085},   {1.47, .45, .06}, {2.57, .6, .045},
                            {4.1, .4, .03}, {6.3, .25, .02},  {9.2, .12, .012}};
inline const Material kHollowWood{{1, 1, .14}, {1.52, .6, .11}, {2.71, .5, .06}, {4.4, .28, .035}, {5.9, .15, .025}};
inline const Material kKalimba{{1, .8, 1.6},    {1.004, .3, 1.3}, {2, .16, 1},     {3.01, .08, .5},
                               {5.85, .2, .35}, {6.4, .08, .25},  {14.2, .05, .08}};
inline const Material kAnvil{{1, .8, 1.3}, {1.52, .5, 1}, {2.41, .6, .8}, {3.37, .35, .5}, {4.83, .2, .35}};
inline const Material kTinBell{{1, 1, .7}, {1.48, .7, .55}, {2.35, .5, .35}, {3.1, .35, .28}, {4.7, .15, .15}};
inline const Material kClay{{1, 1, .17}, {1.83, .6, .12}, {2.9, .4, .08}, {4.6, .2, .04}};
inline const Material kShell{{1, 1, .14}, {1.71, .8, .11}, {2.66, .5, .08}};

enum Stroke { eDeep, eOpen, eTap };

// Strikes an object. A long contact time, in seconds, excites only the low partials. Every strike varies slightly.
Signal strike(const Material& body, double hz, double contact, double strength, SoundRandom& random);

// Band-pass noise with an exponential decay, for example for a brush, straw or sand.
Signal noiseBurst(double hz, double sharpness, double rise, double fall, double strength, SoundRandom& random);

// A note of a kalimba, with the click of the thumb nail and the knock on the sound box.
Signal kalimba(double hz, double strength, SoundRandom& random);

// A hand drum. The pitch falls slightly after the stroke.
Signal drum(Stroke stroke, double strength, SoundRandom& random);
