/*
 * Synthesises struck sounds sample by sample. strike builds a body from decaying sines and
 * noiseBurst makes filtered noise; kalimba layers both, while drum runs its own sines, because its
 * pitch moves, and adds a burst for the slap. Variations come from the caller's random, so the
 * order of calls affects the result.
 */
#include "instruments/Percussion.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Curve.h"

Signal strike(const Material& body, double hz, double contact, double strength, SoundRandom& random) {
  // Scales every decay time: at 880 Hz it is 0.5 to the power of 0.7, or 0.62, so 1.6 s becomes
  // about 0.98 s.
  const double size = std::pow(440 / hz, 0.7);
  double longest = 0;
  for (const Partial& partial : body) longest = std::max(longest, size * partial.seconds);
  Signal out(size_t(frames(longest * 1.1 + contact)));
  for (const Partial& partial : body) {
    const double f = hz * partial.ratio * random.Vary(1, 0.004);
    // Stays clear of half the sample rate, above which a partial would fold back to a wrong, lower
    // pitch.
    if (f > 0.4 * kRate) continue;
    const double blunt = f * contact;
    const double gain =
        strength * partial.gain * random.Vary(1, partial.ratio > 1 ? 0.3 : 0.05) / (1 + 2 * blunt * blunt);
    // exp(-6.9) is about 0.001, so a partial has dropped to a thousandth after its scaled decay
    // time.
    const double fade = std::exp(-6.9 / (size * partial.seconds * kRate)), turn = kTau * f / kRate;
    const double again = 2 * fade * std::cos(turn);
    const int onset = std::max(1, frames(contact));
    // From these two values the recursion yields gain * fade^i * sin(i * turn), which begins at
    // zero.
    double before = -gain * std::sin(turn) / fade, now = 0;  // a fading sine, each value made from the last two
    for (size_t i = 0; i < out.size(); ++i) {
      out[i] += float(int(i) < onset ? now * (0.5 - 0.5 * std::cos(kTau / 2 * double(i) / onset)) : now);
      const double next = again * now - fade * fade * before;
      before = now;
      now = next;
    }
  }
  return out;
}

Signal noiseBurst(double hz, double sharpness, double rise, double fall, double strength, SoundRandom& random) {
  Filter band(hz, sharpness);
  Signal out(size_t(frames(rise + 3 * fall)));
  const WhiteNoise hiss(random.Seed());
  const Curve swell{{0, 0}, {rise, 1}};
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = double(i) / kRate, end = 1 - double(i) / double(out.size());
    // The decay still stands near 5% after three times fall, so the last quarter is also ramped
    // down towards zero.
    const double level = swell(t) * (t > rise ? std::exp((rise - t) / fall) : 1) * std::min(1.0, 4 * end);
    out[i] = float(strength * level * band.BandPass(hiss(int(i))));
  }
  return out;
}

// Adds another signal from the start, as far as both last.
static void mixIn(Signal& signal, const Signal& other) {
  for (size_t i = 0; i < std::min(signal.size(), other.size()); ++i) signal[i] += other[i];
}

Signal kalimba(double hz, double strength, SoundRandom& random) {
  Signal tine = strike(kKalimba, hz, 0.0006, strength, random);
  const Signal box = strike(kHollowWood, random.Vary(235, 0.05), 0.003, 0.22 * strength, random);
  const Signal nail = noiseBurst(random.Vary(3300, 0.1), 1.2, 0.0004, 0.003, 0.12 * strength, random);
  mixIn(tine, box);
  mixIn(tine, nail);

  for (float& x : tine) x = float(std::tanh(1.3 * x + 0.12 * x * x) / 1.3);  // a tine pushed hard leans to one side
  return tine;
}

Signal drum(Stroke stroke, double strength, SoundRandom& random) {
  struct Sound {
    double hz, seconds, skin, skinHz;
  };
  constexpr Sound kSounds[] = {{82, .42, .10, 500}, {176, .24, .22, 1100}, {265, .09, .42, 2100}};  // by stroke
  const Sound& sound = kSounds[stroke];
  Signal out(size_t(frames(sound.seconds * 1.2)));
  constexpr Partial kSkin[] = {{1, 1, 1}, {1.59, .45, .6}, {2.14, .28, .45}, {2.65, .16, .35}, {3.16, .1, .3}};
  for (const Partial& partial : kSkin) {
    double phase = 0, gain = strength * partial.gain * random.Vary(1, 0.15);
    const double fade = std::exp(-6.9 / (sound.seconds * partial.seconds * kRate));
    for (size_t i = 0; i < out.size(); ++i, gain *= fade) {
      const double t = double(i) / kRate;
      // Adding up the phase keeps the wave continuous while the pitch drops: at strength 1 the
      // deep stroke starts at 100 Hz and settles at 82 Hz.
      phase += kTau * sound.hz * partial.ratio * (1 + 0.22 * strength * std::exp(-t / 0.025)) / kRate;
      out[i] += float(gain * std::min(1.0, t / 0.0015) * std::sin(phase));
    }
  }
  const Signal slap =
      noiseBurst(random.Vary(sound.skinHz, 0.1), 1.2, 0.001, 0.012, 2.2 * sound.skin * strength, random);
  mixIn(out, slap);
  return out;
}
