/*
 * Shapes white noise with a slow gust curve that drives its volume and, for wind, its pitch. The
 * functions that add to a buffer create the gust once and share it between the channels, while the
 * noise gets a seed per channel. A gust needs at least as many samples as the span, because it is
 * read at every index.
 */
#include "nature/Wind.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Curve.h"

Signal wind(Span span, const Signal& gust, double lowHz, double highHz, double sharpness, uint32_t seed) {
  const WhiteNoise hiss(seed);
  Filter first, second;
  return render(span, [&](int i) {
    const double strength = gust[size_t(i)];
    if (i % 32 == 0) {
      // Moves evenly in octaves: from 200 to 800 Hz, a strength of 0.5 gives 400 Hz.
      const double hz = lowHz * std::pow(highHz / lowHz, strength);
      first.Tune(hz, sharpness);
      second.Tune(hz * 1.3, sharpness * 0.7);
    }
    // The root makes up for the smaller amount of noise that a narrower band lets through.
    return (0.25 + strength * strength) * second.BandPass(first.BandPass(hiss(i))) * std::sqrt(sharpness);
  });
}

Signal leaves(Span span, const Signal& gust, double hz, double dryness, uint32_t seed) {
  const WhiteNoise hiss(seed), touch(seed + 7);
  Filter body(hz, 0.6), top(hz * 2.4, 0.7);
  OnePoleLowPass patter(45 + 200 * dryness);
  return render(span, [&](int i) {
    const double strength = gust[size_t(i)] * gust[size_t(i)];
    // Dry leaves have a higher corner frequency and so a stronger `patter`; the divisor roughly
    // evens this out.
    const double rub = std::abs(patter(touch(i))) * 14 / std::sqrt(1 + 4 * dryness);
    return strength * mix(0.5, rub, 0.4 + 0.5 * dryness) * top.LowPass(body.BandPass(hiss(i)));
  });
}

void addAir(StereoBuffer& buffer, double hz, double top, double sharpness, double bend, SoundRandom& random) {
  const Signal gust = smoothNoise(buffer.span, bend, random.Seed());
  buffer.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return wind(buffer.span, gust, hz, top, sharpness, ear); });
}

void addLeaves(StereoBuffer& buffer, double hz, double dryness, double bend, SoundRandom& random) {
  const Signal gust = smoothNoise(buffer.span, bend, random.Seed());
  buffer.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return leaves(buffer.span, gust, hz, dryness, ear); });
}
