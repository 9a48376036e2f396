/*
 * Builds the sound from three layers, each rendered in a buffer of its own and mixed in at a fixed
 * loudness. Filtered noise comes first, then single clicks at random times, then short groups of
 * cracks. All three draw from the same `random`, so another number or order of draws in one layer
 * changes the layers after it.
 */
#include "nature/Fire.h"

#include <algorithm>
#include <cmath>

#include "instruments/Percussion.h"
#include "synthesis/Curve.h"
#include "synthesis/Loudness.h"

void addFire(StereoBuffer& buffer, double cracks, SoundRandom& random) {
  layer(buffer, -34, [&](StereoBuffer& flames) {
    const Signal lick = smoothNoise(buffer.span, 0.14, random.Seed()),
                 mood = smoothNoise(buffer.span, 2, random.Seed());
    flames.Wide(0, 1, random.Seed(), [&](uint32_t ear) {
      PinkNoise breath(ear);
      Filter depth(70, 0.6), roar(330, 0.7), edge(900, 0.5);
      return render(buffer.span, [&](int i) {
        const double strength = (0.4 + 0.6 * lick[size_t(i)]) * (0.5 + 0.5 * mood[size_t(i)]),
                     air = depth.HighPass(breath(i));
        return strength * (roar.LowPass(air) + 0.25 * edge.LowPass(air));
      });
    });
  });
  layer(buffer, -31, [&](StereoBuffer& embers) {
    scatter(buffer, 30 * cracks, random, [&](double at) {
      // The fifth power makes loud clicks rare: a draw of 0.5 gives about 0.1, a draw of 1 gives
      // 1.07.
      const double hz = random.Between(1800, 5500), loud = 0.07 + std::pow(random.Unit(), 5);
      const double side = random.Between(-.5, .5);
      embers.Add(at, noiseBurst(hz, 1.3, 0.0004, random.Between(.0008, .002), loud, random), 1, side);
    });
  });
  layer(buffer, -29, [&](StereoBuffer& wood) {
    scatter(buffer, cracks, random, [&](double at) {
      const double side = random.Between(-0.4, 0.4), size = std::pow(random.Unit(), 3);
      // One to five snaps, since the loop also runs for k = 0.
      for (int k = random.Below(5); k >= 0; --k, at += random.Between(0.01, 0.08)) {
        const double loud = (0.35 + size) * random.Vary(1, 0.6), fall = random.Between(.0015, .006);
        wood.Add(at, noiseBurst(random.Between(1000, 3800), 1.4, 0.0005, fall, loud, random), 1, side);
        // `size` is a cube, so only draws above about 0.67 add this strike.
        if (size > 0.3) wood.Add(at, strike(kWood, random.Between(330, 720), 0.001, 0.45 * loud, random), 1, side);
      }
    });
  });
}
