#include "nature/Wind.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Curve.h"

Signal wind(Span span, const Signal& gust, double lowHz, double highHz, double sharpness, uint32_t seed) {
  const Hiss hiss(seed);
  Filter first, second;
  return render(span, [&](int i) {
    const double strength = gust[size_t(i)];
    if (i % 32 == 0) {
      const double hz = lowHz * std::pow(highHz / lowHz, strength);
      first.Tune(hz, sharpness);
      second.Tune(hz * 1.3, sharpness * 0.7);
    }
    return (0.25 + strength * strength) * second.Around(first.Around(hiss(i))) * std::sqrt(sharpness);
  });
}

Signal leaves(Span span, const Signal& gust, double hz, double dryness, uint32_t seed) {
  const Hiss hiss(seed), touch(seed + 7);
  Filter body(hz, 0.6), top(hz * 2.4, 0.7);
  Soften patter(45 + 200 * dryness);
  return render(span, [&](int i) {
    const double strength = gust[size_t(i)] * gust[size_t(i)];
    const double rub = std::abs(patter(touch(i))) * 14 / std::sqrt(1 + 4 * dryness);
    return strength * mix(0.5, rub, 0.4 + 0.5 * dryness) * top.Below(body.Around(hiss(i)));
  });
}

void addAir(Stage& stage, double hz, double top, double sharpness, double bend, RandomSequence& random) {
  const Signal gust = wander(stage.span, bend, random.Seed());
  stage.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return wind(stage.span, gust, hz, top, sharpness, ear); });
}

void addLeaves(Stage& stage, double hz, double dryness, double bend, RandomSequence& random) {
  const Signal gust = wander(stage.span, bend, random.Seed());
  stage.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return leaves(stage.span, gust, hz, dryness, ear); });
}
