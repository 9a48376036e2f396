/*
 * Simulates plucked strings and builds ukulele chords from them. pluck fills a ring buffer with
 * the shape from pulledShape and sends it round a filtered loop, whose total delay sets the pitch.
 * strum adds such strings to a stereo buffer, one shortly after the other. addBody filters what
 * the buffer holds, so addUkuleleBody belongs after the strums.
 */
#include "instruments/Strings.h"

#include <algorithm>
#include <cmath>

#include "instruments/Percussion.h"
#include "instruments/Score.h"

// The shape that a finger pulls the string into: a kink, rounded by the finger tip, with some noise of the skin.
static std::vector<double> pulledShape(const StringKind& kind, size_t length, double strength, SoundRandom& random) {
  std::vector<double> shape(length);
  OnePoleLowPass tipA(kind.finger * (0.6 + 0.4 * strength)), tipB(kind.finger * (0.6 + 0.4 * strength));
  // pluck reads the shape in a circle, so its start has to follow smoothly from its end.
  for (int round = 0; round < 2; ++round)  // the first round only settles the filters
    for (size_t i = 0; i < length; ++i) {
      const bool before = double(i) < kind.pluckAt * double(length);
      // Without the noise, the two levels average to zero: at pluckAt 0.15 they are 0.85 for 15%
      // of the string and -0.15 for the rest.
      const double kink = (before ? 1 - kind.pluckAt : -kind.pluckAt) + 0.12 * random.Between(-1, 1);
      shape[i] = tipB(tipA(kink));
    }
  return shape;
}

Signal pluck(const StringKind& kind, double hz, double held, double strength, SoundRandom& random) {
  Signal out(size_t(frames(held + 0.25)));
  for (const double detune : {1.0, 1.0004}) {  // the string swings in two planes that are never quite in tune
    const double f = hz * detune, turn = kTau * f / kRate;
    // Makes a partial at F hertz lose roughly a factor of exp(-dullness * F * F * t), whatever
    // note is played; edge is the filter coefficient for this loss.
    const double loss = 2 * kind.dullness * kRate * kRate / (kTau * kTau * f);
    const double edge = (2 * loss + 1 - std::sqrt(4 * loss + 1)) / (2 * loss);
    const double keep = std::exp(-6.9 / (kind.sustain * (detune > 1 ? 1.4 : 1) * f));
    const double filterDelay = std::atan2(edge * std::sin(turn), 1 - edge * std::cos(turn)) / turn;
    const double delay = kRate / f - filterDelay;
    // The all-pass filter with the coefficient bend supplies the 0.5 to 1.5 samples that a line of
    // whole samples cannot: a delay of 100.3 splits into 99 and 1.3.
    const int whole = int(delay - 0.5);
    const double part = delay - whole, bend = (1 - part) / (1 + part);

    std::vector<double> line = pulledShape(kind, size_t(whole), strength, random);
    const double share = strength * (detune > 1 ? 0.25 : 0.75);
    const int release = frames(held);
    double smooth = 0, lastIn = 0, lastOut = 0, fade = 1;
    size_t at = 0;
    for (int i = 0; i < int(out.size()); ++i) {
      const double arriving = line[at];
      smooth = arriving * (1 - edge) * keep + smooth * edge;
      const double tuned = bend * smooth + lastIn - bend * lastOut;
      lastIn = smooth;
      lastOut = tuned;
      line[at] = tuned;
      at = (at + 1) % line.size();
      if (i > release) fade *= 0.9992;
      out[size_t(i)] += float(arriving * share * fade * std::min(1.0, i / 50.0));
    }
  }
  return out;
}

void addBody(StereoBuffer& buffer, std::initializer_list<double> resonances, double amount) {
  applyFilter(buffer, [&] {
    std::vector<Filter> body;
    for (const double hz : resonances) body.emplace_back(hz, 9);
    return [body, amount](double x) mutable {
      double sum = x;
      for (Filter& resonance : body) sum += amount * resonance.BandPass(x);
      return sum;
    };
  });
}

double ukuleleHz(const char* frets, int string) {
  constexpr int kOpen[] = {67, 60, 64, 69};
  // Fret 3 on string 3 is 69 + 3 = 72, or 523 Hz.
  return pitchToHz(kOpen[string] + frets[string] - '0');
}

void strum(StereoBuffer& buffer, double at, const char* frets, bool down, double held, double strength,
           SoundRandom& random) {
  const double spread = random.Between(0.009, 0.014);
  buffer.Add(at, noiseBurst(2100, 0.8, 0.012, 0.009, 0.10 * strength, random));  // the nail brushes over the strings
  for (int k = 0; k < 4; ++k) {
    const int string = down ? k : 3 - k;
    if (!down && k == 3) break;  // the way up rarely reaches the last string
    const double hz = ukuleleHz(frets, string);
    const double loud = strength * random.Vary(down ? 1 : 0.75, 0.15);
    buffer.Add(at + k * spread, pluck(kNylon, hz, held, loud, random), 0.5, 0.1 * (string - 1.5));
  }
}

void addUkuleleBody(StereoBuffer& buffer) { addBody(buffer, {262, 405, 590, 870, 1240}, 0.55); }
