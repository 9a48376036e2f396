/*
 * Makes water sounds in two ways: filtered noise for surf and dense rain, and many short decaying
 * sines for single bubbles and drops. The functions that add to a buffer choose times, sizes and
 * positions at random, and get the single sounds from the two generators for a wave and a bubble.
 * Slow random curves that are made once per call keep the noise from sounding even.
 */
#include "nature/Water.h"

#include <algorithm>
#include <cmath>

#include "instruments/Percussion.h"
#include "synthesis/Curve.h"

Signal wave(double seconds, double nearness, uint32_t seed) {
  PinkNoise water(seed);
  const WhiteNoise foam(seed + 3);
  // The time of all three curves is the fraction of the wave that has passed. The swell peaks at
  // 0.41, and the fizz starts just before, at 0.36.
  const Curve swell{{0, 0}, {.20, .18}, {.34, .8}, {.41, 1}, {.55, .6}, {.75, .25}, {1, 0}};
  const Curve colour{{0, 200}, {.22, 320}, {.4, 1300 + 1900 * nearness}, {.6, 900 + 900 * nearness}, {1, 350}};
  const Curve fizz{{.36, 0}, {.5, 1}, {.68, .55}, {1, 0}};
  Filter depth(95, 0.6), roll(200, 0.6), edge(200, 0.6), sand(2600, 0.5);
  OnePoleLowPass grains(160);
  Signal out(size_t(frames(seconds)));
  for (int i = 0; i < int(out.size()); ++i) {
    const double t = double(i) / double(out.size());
    // Tuning needs a tangent, so it is done only every 32 samples. It keeps the filter state, and
    // the first sample is already tuned.
    if (i % 32 == 0) {
      roll.Tune(colour(t), 0.6);
      edge.Tune(colour(t) * 1.6, 0.6);
    }
    // The slowly varying `grains` modulate the hiss, which makes it crackle unevenly.
    const double run = fizz(t) * (0.4 + 6 * std::abs(grains(foam(i)))) * sand.BandPass(foam(i));
    out[size_t(i)] =
        float(swell(t) * 1.6 * edge.LowPass(roll.LowPass(depth.HighPass(water(i)))) + 0.5 * nearness * nearness * run);
  }
  return out;
}

void addSurf(StereoBuffer& buffer, int waves, double nearness, double gain, SoundRandom& random) {
  const double length = buffer.Seconds(), gap = length / waves;
  const Signal swell = smoothNoise(buffer.span, 3, random.Seed());
  buffer.Wide(0, 0.3 * gain, random.Seed(), [&](uint32_t ear) {  // distant surf
    PinkNoise water(ear);
    Filter depth(110, 0.6), distance(650, 0.6);
    return render(buffer.span,
                  [&](int i) { return (0.6 + 0.4 * swell[size_t(i)]) * distance.LowPass(depth.HighPass(water(i))); });
  });
  for (int k = 0; k < waves; ++k) {
    const double size = gain * (k % 3 == 0 ? 1 : 0.72) * random.Vary(1, 0.15);
    const uint32_t seed = random.Seed();
    // A wave lasts about 1.75 gaps, so neighbours overlap: with a gap of 10 s, each sounds for
    // roughly 17.5 s.
    const double seconds = gap * random.Vary(1.75, 0.12);
    buffer.Wide(k * gap + random.Between(0, 0.25 * gap), size, seed,
                [&](uint32_t ear) { return wave(seconds, nearness, ear); });
  }
}

Signal bubble(double hz, double rise, double strength) {
  // Higher bubbles die away faster: 1000 Hz gives about 244 per second, so the sound below lasts 7
  // / 244 s, or 29 ms.
  const double fade = 0.13 * hz + 0.0072 * std::pow(hz, 1.5) * 0.5;
  Signal out(size_t(frames(std::min(0.25, 7 / fade))));
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = double(i) / kRate, end = 1 - double(i) / double(out.size());
    // The rise is relative to the decay: with a `rise` of 0.1, the pitch is 10% higher when the
    // exponential has fallen to 1/e.
    phase += kTau * hz * (1 + rise * fade * t) / kRate;
    // The sound fades in over 1.5 periods and out over its last fifth, so that neither the start
    // nor the cut at the end clicks.
    out[i] =
        float(strength * std::min(1.0, t * hz / 1.5) * std::exp(-fade * t) * std::min(1.0, 5 * end) * std::sin(phase));
  }
  return out;
}

void addWater(StereoBuffer& buffer, double perSecond, double hz, double spread, double gain, SoundRandom& random) {
  scatter(buffer, perSecond, random, [&](double at) {
    // The exponent lies between -1 and 1 and is mostly near 0. A `spread` of 3 gives pitches from
    // a third of `hz` to three times `hz`.
    const double height = std::pow(spread, random.Unit() + random.Unit() - 1);
    const double strength = gain * std::pow(random.Unit(), 2.5) / std::sqrt(height);
    const double side = random.Between(-0.7, 0.7);
    buffer.Add(at, bubble(hz * height, random.Between(0.02, 0.12), strength), 1, side);
  });
}

void addRain(StereoBuffer& buffer, const Rain& rain, SoundRandom& random) {
  const Signal sway = smoothNoise(buffer.span, 2.5, random.Seed());
  buffer.Wide(0, rain.veil, random.Seed(), [&](uint32_t ear) {
    const WhiteNoise hiss(ear), patter(ear + 5);
    Filter colour(rain.veilHz, 0.5), floor(420, 0.6);
    OnePoleLowPass density(900), distance(4000);
    return render(buffer.span, [&](int i) {
      const double grain = 0.45 + 2.2 * std::abs(density(patter(i)));
      return (0.75 + 0.25 * sway[size_t(i)]) *
             distance(grain * colour.BandPass(hiss(i)) + 0.5 * floor.LowPass(hiss(i)));
    });
  });
  // The drops share 48 prepared sounds, which saves rendering a burst for each. Gain and side
  // still differ.
  std::vector<Signal> taps;
  for (int k = 0; k < 48; ++k) {
    const double fall = random.Between(.002, .007), sharpness = random.Between(1.2, 3);
    taps.push_back(noiseBurst(random.Vary(rain.leafHz, 0.7), sharpness, 0.0006, fall, 1, random));
  }
  scatter(buffer, rain.leafDrops, random, [&](double at) {
    // The fourth power makes near drops rare: a draw of 0.5 gives a gain of about 0.16, a draw of
    // 1 gives 0.72.
    const double near = std::pow(random.Unit(), 4), side = random.Between(-1, 1);
    buffer.Add(at, taps[size_t(random.Below(int(taps.size())))], 0.12 + 0.6 * near, side);
  });
  scatter(buffer, rain.puddles, random, [&](double at) {
    const double near = std::pow(random.Unit(), 3), side = random.Between(-.9, .9), rise = random.Between(.03, .1);
    buffer.Add(at, bubble(random.Between(700, 2300), rise, 0.05 + 0.2 * near), 1, side);
  });
}
