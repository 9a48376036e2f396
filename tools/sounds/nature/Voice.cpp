/*
 * Synthesizes calls sample by sample from a running phase, so that the pitch can change without
 * clicks. One function sums up to 40 harmonics, weighted by the resonances of a throat, and adds
 * noise filtered by the same resonances. The other is a simpler whistle with one overtone and a
 * little noise around its middle pitch.
 */
#include "nature/Voice.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Loudness.h"

Signal sing(const Call& call, SoundRandom& random) {
  constexpr int kPartials = 40;
  Signal out(size_t(frames(call.seconds)));
  const Span span{int(out.size()), false};
  const Signal jitter = smoothNoise(span, 0.02, random.Seed()), drift = smoothNoise(span, 0.12, random.Seed());
  const WhiteNoise hiss(random.Seed()), stumble(random.Seed());
  OnePoleLowPass slip(700);
  std::vector<Filter> air;
  for (const Formant& formant : call.throat) air.emplace_back(formant.hz, formant.hz / formant.width);
  const auto throat = [&](double hz) {
    double sum = 0.02;
    for (const Formant& formant : call.throat) {
      // `width` is the full width at half the gain: half a width off the centre, the divisor is 1
      // + 4 * 0.25 = 2.
      const double off = (hz - formant.hz) / formant.width;
      sum += formant.gain / (1 + 4 * off * off);
    }
    return sum;
  };
  double gain[kPartials] = {}, goal[kPartials] = {}, phase = 0, shake = 0;
  for (int i = 0; i < int(out.size()); ++i) {
    const double t = i / kRate, loud = call.loudness(t);
    shake += kTau * call.quiverHz * (0.9 + 0.2 * drift[size_t(i)]) / kRate;
    const double swing = 0.5 + 0.5 * std::sin(shake), chaos = call.rasp(t) * 5 * slip(stumble(i));
    const double hz = call.hz(t) * (1 + 0.012 * (jitter[size_t(i)] - 0.5) + 0.02 * (drift[size_t(i)] - 0.5) +
                                    0.08 * call.quiver * (swing - 0.5) + chaos);
    phase += kTau * hz / kRate;
    // The powers are costly, so only the targets are set here, and the gains glide towards them by
    // 1% per sample. Harmonics that pass 9000 Hz thus fade out instead of clicking.
    if (i % 64 == 0)
      for (int k = 0; k < kPartials; ++k) {
        const double f = hz * (k + 1);
        // Quiet passages sound duller: with an edge of 1, the second harmonic is weighted by 0.5
        // at full loudness and by 0.39 near silence.
        goal[k] = f > 9000 ? 0 : throat(f) * std::pow(k + 1, -call.edge * (1.35 - 0.35 * loud));
      }
    // sin(k * phase) for all partials from one sine and one cosine
    const double twice = 2 * std::cos(phase);
    double before = 0, now = std::sin(phase), tone = 0;
    for (int k = 0; k < kPartials; ++k) {
      gain[k] += 0.01 * (goal[k] - gain[k]);
      tone += gain[k] * now;
      // Uses sin((k + 2)p) = 2 cos(p) sin((k + 1)p) - sin(kp), which is why `before` starts at
      // sin(0) = 0.
      const double next = twice * now - before;
      before = now;
      now = next;
    }
    double wind = 0;
    for (Filter& formant : air) wind += formant.BandPass(hiss(i));
    out[size_t(i)] =
        float(loud * mix(1, std::pow(swing, 1.5), call.quiver) * ((1 + chaos) * tone + call.breath * wind));
  }
  return out;
}

Signal chirp(double seconds, const Curve& hz, double strength, SoundRandom& random) {
  Signal out(size_t(frames(seconds)));
  const Signal flutter = smoothNoise({int(out.size()), false}, 0.008, random.Seed());
  const WhiteNoise hiss(random.Seed());
  Filter air(hz(seconds / 2), 12);
  double phase = 0;
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = double(i) / kRate, u = t / seconds;
    phase += kTau * hz(t) * (1 + 0.012 * flutter[i]) / kRate;
    // Peaks at about 37% of the note. As u stays below 1, the sine is never negative, which the
    // fractional power requires.
    const double swell = std::pow(std::sin(kTau / 2 * std::pow(u, 0.7)), 1.3) * (0.8 + 0.4 * flutter[i]);
    out[i] =
        float(strength * swell * (std::sin(phase) + 0.12 * std::sin(2 * phase) + 0.5 * air.BandPass(hiss(int(i)))));
  }
  return out;
}
