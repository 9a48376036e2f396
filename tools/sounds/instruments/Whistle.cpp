/*
 * Renders a melody with one continuous oscillator. For each sample it picks the current note, lets
 * pitch and level follow it with a lag, and adds breath noise filtered around the same pitch.
 * Phase, glide and level carry over between notes, which avoids clicks. The line needs at least
 * one note and must be sorted by beat.
 */
#include "instruments/Whistle.h"

#include <algorithm>
#include <cmath>

#include "synthesis/Filters.h"

Signal whistle(const std::vector<Note>& line, const Tempo& tempo, double seconds, SoundRandom& random) {
  Signal out(size_t(frames(seconds)));
  const WhiteNoise hiss(random.Seed());
  const Signal hand = smoothNoise({int(out.size()), false}, 0.35, random.Seed());
  Filter air, lips(1800, 0.8);
  OnePoleLowPass sway(4);
  double phase = 0, quiver = 0, glide = 0, level = 0;
  size_t k = 0;
  for (int i = 0; i < int(out.size()); ++i) {
    const double t = i / kRate;
    while (k + 1 < line.size() && t >= tempo(line[k + 1].beat) - 0.02) ++k;
    const Note& note = line[k];
    const double start = tempo(note.beat), end = tempo(note.beat + note.beats), since = t - start;
    const bool joined = k + 1 < line.size() && line[k + 1].beat - note.beat - note.beats < 0.01;
    // Joined notes pause for only about 4 ms, as the next one takes over 20 ms before its start,
    // so level hardly falls and no new scoop begins.
    const bool sounding = t > start - 0.02 && t < end - (joined ? 0.024 : 0.07);

    if (level < 0.01 && sounding) glide = note.pitch - 0.8;  // every breath begins with a small scoop
    glide += (note.pitch - glide) * (1 - std::exp(-1 / (0.011 * kRate)));
    // The quiver sets in 0.25 s into a note and reaches its full 0.2 semitones at 0.65 s.
    const double depth = 0.20 * std::clamp((since - 0.25) / 0.4, 0.0, 1.0);
    quiver += kTau * (5.0 + 0.8 * hand[size_t(i)]) / kRate;
    const double hz = pitchToHz(glide + depth * std::sin(quiver) + 0.10 * (hand[size_t(i)] - 0.5));
    const double breathLeft = 1 - 0.5 * std::clamp((since - 0.7) / 2.5, 0.0, 1.0);
    const double swell =
        note.strength * breathLeft * (0.86 + 0.14 * std::sin(kTau / 2 * std::clamp(since / (end - start), 0.0, 1.0)));
    level += ((sounding ? swell : 0) - level) * (1 - std::exp(-1 / ((sounding ? 0.020 : 0.030) * kRate)));

    phase += kTau * hz / kRate;
    if (i % 16 == 0) air.Tune(hz, 7);
    const double breath = hiss(i), tremble = 1 + 0.06 * sway(40 * breath) + 0.05 * depth * 5 * std::sin(quiver + 0.6);
    const double tone = std::sin(phase) + (0.10 + 0.10 * level) * std::sin(2 * phase + 0.4) +
                        0.06 * level * std::sin(3 * phase) + 0.015 * std::sin(4 * phase);
    // A note sounds up to 20 ms before its start, where since is negative; without the limit at 0
    // chiff would exceed 0.6 there.
    const double chiff = 0.10 + 0.5 * std::exp(-std::max(0.0, since) / 0.025);
    out[size_t(i)] =
        float(level * (tone * tremble + 1.5 * chiff * air.BandPass(breath) + 0.05 * lips.BandPass(breath)));
  }
  return out;
}
