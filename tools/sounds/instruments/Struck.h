#pragma once
#include "synthesis/RandomSequence.h"
#include "synthesis/Stage.h"

// One way in which a body rings: pitch as a multiple of the lowest one, loudness, seconds until it is gone. The
// seconds hold for a body that sounds the A of 440 Hz; a smaller one is sooner quiet.
struct Ring {
  double ratio, gain, seconds;
};
using Material = std::vector<Ring>;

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

// Hits a body. A soft mallet (long contact, in seconds) wakes only the low rings; no two hits are quite the same.
Signal strike(const Material& body, double hz, double contact, double strength, RandomSequence& random);

// A short puff of noise around one frequency: skin, straw, sand, a brush.
Signal puff(double hz, double sharpness, double rise, double fall, double strength, RandomSequence& random);

// A tine of the kalimba, with the click of the thumb nail and its small knock on the box.
Signal kalimba(double hz, double strength, RandomSequence& random);

// A goatskin over a hollow log. The skin is tightest right after the stroke, so its pitch falls a little.
Signal drum(Stroke stroke, double strength, RandomSequence& random);
