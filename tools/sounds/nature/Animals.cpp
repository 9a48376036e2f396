/*
 * Describes three animal calls as curves over time and leaves the synthesis to sing. Most points
 * lie at fractions of the call's length, so its shape stretches with it. The named members must
 * keep the order in which their struct declares them, as C++ demands.
 */
#include "nature/Animals.h"

#include "nature/Voice.h"

namespace {

const std::vector<Formant> kHenThroat{{750, 400, .8}, {1550, 800, 1}, {3300, 900, .6}};
const std::vector<Formant> kGoatThroat{{640, 300, .5}, {1020, 300, 1}, {2100, 600, .6}, {2950, 500, .45}};

}  // namespace

Signal cluck(double surprise, SoundRandom& random) {
  // Before variation, surprise 0 gives 0.09 s at 118 Hz and surprise 1 gives 0.31 s at 448 Hz.
  const double seconds = random.Vary(0.09 + 0.22 * surprise, 0.2), hz = random.Vary(118 + 330 * surprise, 0.1);
  return sing({.seconds = seconds,
               .hz = {{0, hz * .85}, {seconds * .4, hz * 1.15}, {seconds, hz * .8}},
               .loudness = {{0, 0}, {seconds * .35, 1}, {seconds * .7, .7}, {seconds, 0}},
               .throat = kHenThroat,
               .edge = 0,
               .breath = 0.15,
               .rasp = {{0, .12}, {seconds, .2}}},
              random);
}

Signal bleat(double hz, double seconds, SoundRandom& random) {
  // The points at 0.05 and 0.08 s are fixed, so seconds must exceed about 0.14 to keep the times
  // in order.
  return sing({.seconds = seconds,
               .hz = {{0, hz * .9}, {.08, hz}, {seconds * .6, hz * .97}, {seconds, hz * .85}},
               .loudness = {{0, 0}, {.05, .8}, {seconds * .5, 1}, {seconds * .75, .7}, {seconds, 0}},
               .throat = kGoatThroat,
               .edge = 0.7,
               .breath = 0.08,
               .rasp = {{0, .05}, {seconds, .1}},
               .quiverHz = random.Vary(9, 0.1),
               .quiver = 0.88},
              random);
}

Signal bee(double hz, double seconds, SoundRandom& random) {
  // Even the latest stop puts stop * 1.25 at about 0.81 of seconds, before the final point.
  const double stop = random.Between(.35, .65) * seconds;
  return sing(
      {.seconds = seconds,
       .hz = {{0, hz * 1.05}, {stop * .8, hz * 1.02}, {stop, hz * .93}, {stop * 1.2, hz * .97}, {seconds, hz * 1.03}},
       .loudness = {{0, 0}, {stop * .7, .6}, {stop, 1}, {stop * 1.25, .7}, {seconds, 0}},
       .throat = {{250, 300, .8}, {600, 500, .7}, {1600, 1200, .4}, {3200, 2000, .3}},
       .edge = 0.65,
       .breath = 0.3},
      random);
}
