/*
 * Turns pitch numbers into frequencies and melody text into notes, where a running beat places
 * each note after those before it.
 */
#include "instruments/Score.h"

double pitchToHz(double pitch) { return 440 * std::pow(2, (pitch - 69) / 12); }

std::vector<Note> tune(const char* text, double beat) {
  std::vector<Note> notes;
  for (const char* c = text; *c;) {
    if (*c == ' ' || *c == '|' || *c == '\n') {
      ++c;
      continue;
    }
    constexpr int kSteps[] = {9, 11, 0, 2, 4, 5, 7};  // a b c d e f g
    Note note{beat, 1, 0, 0.8};
    const bool rest = *c == '-';
    // The octave digit later adds 12 per octave, so G5 is 7 + 12 + 60 = 79.
    if (!rest) note.pitch = kSteps[*c - 'A'] + 12;
    for (++c; *c && *c != ' ' && *c != '|' && *c != '\n';) {
      if (*c == '#')
        note.pitch += 1, ++c;
      else if (*c == 'b')
        note.pitch -= 1, ++c;
      else if (*c == '!')
        note.strength = 1, ++c;
      else if (*c == ':') {
        char* end;
        note.beats = std::strtod(c + 1, &end);
        c = end;
      } else
        note.pitch += 12 * (*c++ - '0');
    }
    // A rest adds no note but still moves the beat on.
    if (!rest) notes.push_back(note);
    beat += note.beats;
  }
  return notes;
}
