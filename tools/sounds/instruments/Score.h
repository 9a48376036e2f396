#pragma once
#include <vector>

#include "synthesis/Curve.h"

// A note of a melody. Times are in beats, the strength goes from 0 to 1.
struct Note {
  double beat, beats, pitch, strength;
};

// Converts beats to seconds. `swing` is the share of a beat that its first half takes; `pace` varies the tempo over
// time.
class Tempo {
 public:
  Tempo(double beatsPerMinute, double swing, Curve pace) : m_swing(swing) {
    for (double time = 0, beat = 0; beat < 400; beat += kStep) {
      m_times.push_back(time);
      time += kStep * 60 / (beatsPerMinute * pace(beat));
    }
  }
  double operator()(double beat) const {
    const double whole = std::floor(beat), part = beat - whole;
    const double swung = whole + (part < 0.5 ? part * 2 * m_swing : m_swing + (part - 0.5) * 2 * (1 - m_swing));
    const size_t k = size_t(swung / kStep);
    return mix(m_times[k], m_times[k + 1], swung / kStep - double(k));
  }

 private:
  static constexpr double kStep = 0.125;
  double m_swing;
  std::vector<double> m_times;
};

// Pitches count semitones; 69 is A at 440 Hz.
double pitchToHz(double pitch);

// Parses a melody: "G5 E5:.5 -:1.5 | A5!" is a note of one beat, one of half a beat, a rest, and a stressed note.
// Bar lines are for the reader. '#' and 'b' follow the letter.
std::vector<Note> tune(const char* text, double beat = 0);
