/*
 * Places bird calls in a stereo buffer, built from short sounds that sing or chirp makes.
 * addCricket spreads its chirps evenly over the buffer's length; the other functions move a time
 * forward from one note to the next. Values drawn once before a loop, such as a gull's pitch, hold
 * the notes together, while those drawn inside it vary single notes.
 */
#include "nature/Birds.h"

#include "nature/Voice.h"

namespace {

const std::vector<Formant> kGullThroat{{1100, 500, .5}, {2200, 800, 1}, {3400, 900, .4}};
const std::vector<Formant> kGooseThroat{{650, 300, .8}, {1100, 400, 1}, {2100, 600, .5}};

// One call of a gull: the pitch rises quickly and falls slowly.
Signal gull(double seconds, double hz, SoundRandom& random) {
  const double top = random.Vary(hz, 0.06);
  return sing({.seconds = seconds,
               .hz = {{0, top * .7}, {seconds * .22, top}, {seconds * .5, top * .93}, {seconds, top * .62}},
               .loudness = {{0, 0}, {seconds * .15, .9}, {seconds * .55, .7}, {seconds, 0}},
               .throat = kGullThroat,
               .edge = 0.8,
               .breath = 0.1,
               .rasp = {{0, .1}, {seconds * .3, .02}, {seconds, .12}}},
              random);
}

}  // namespace

void addGull(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random) {
  const int calls = 2 + random.Below(4);
  const double hz = random.Between(880, 1150);
  for (int k = 0; k < calls; ++k) {
    const double seconds = k == 0 ? random.Between(.45, .65) : random.Between(.22, .32);
    // Each further call is 2% lower and loses a tenth of gain: with hz at 1000, the third aims at
    // 960 Hz with 0.8 of gain.
    buffer.Add(at, gull(seconds, hz * (1 - 0.02 * k), random), gain * (1 - 0.1 * k), side + 0.04 * k);
    at += seconds + random.Between(0.06, 0.14);
  }
}

void addSong(StereoBuffer& buffer, double at, const std::vector<SongNote>& song, double gain, double side,
             SoundRandom& random) {
  // One factor shifts the whole song and keeps its intervals: at 1.04, the first note of kFeeOo
  // runs through 1976, 2548 and 2392 Hz.
  const double mood = random.Vary(1, 0.05);
  for (const SongNote& note : song) {
    at += random.Vary(note.pause, 0.15);
    const double seconds = random.Vary(note.seconds, 0.1);
    const Curve hz{{0, note.from * mood}, {seconds * .45, note.over * mood}, {seconds, note.to * mood}};
    // Drawn before the call below, because C++ does not fix the order in which arguments are
    // evaluated and chirp gets the same random.
    const double loud = gain * random.Vary(1, 0.2);
    buffer.Add(at, chirp(seconds, hz, 1, random), loud, side);
    at += seconds;
  }
}

void addChatter(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random) {
  for (int notes = 7 + random.Below(8); notes > 0; --notes) {
    const double seconds = random.Between(0.03, 0.1), hz = random.Between(3000, 5200);
    const Curve bend{{0, hz * random.Between(.8, 1.25)}, {seconds * .5, hz}, {seconds, hz * random.Between(.75, 1.15)}};
    const double loud = gain * random.Between(.3, 1);
    buffer.Add(at, chirp(seconds, bend, 1, random), loud, side);
    at += seconds + random.Between(0.015, 0.09);
  }
}

void addDove(StereoBuffer& buffer, double at, double gain, double side, SoundRandom& random) {
  // With these pauses the coos start 0, 0.36, 1.07 and 1.49 s after the given time, and the last
  // ends at 1.79 s.
  const struct {
    double pause, seconds, hz, loud;
  } coos[] = {{0, .28, 430, .6}, {.08, .55, 490, 1}, {.16, .32, 440, .7}, {.1, .3, 435, .6}};
  for (const auto& coo : coos) {
    at += coo.pause;
    buffer.Add(
        at,
        sing({.seconds = coo.seconds,
              .hz = {{0, coo.hz * .93}, {coo.seconds * .4, coo.hz}, {coo.seconds, coo.hz * .95}},
              .loudness = {{0, 0}, {coo.seconds * .35, coo.loud}, {coo.seconds * .7, coo.loud * .8}, {coo.seconds, 0}},
              .throat = {{480, 250, 1}},
              .edge = 2,
              .breath = 0.06},
             random),
        gain, side);
    at += coo.seconds;
  }
}

void addGeese(StereoBuffer& buffer, double at, double seconds, SoundRandom& random) {
  for (double now = 0; now < seconds; now += random.Between(0.16, 0.5)) {
    const double hz = random.Between(390, 560), length = random.Between(.14, .24), way = now / seconds;
    // Half a sine over the flight: silent at the start and loudest halfway, when the geese pass
    // the centre. Calls may overlap, as the next can start after 0.16 s while one lasts up to 0.24
    // s.
    const double loud = std::sin(kTau / 2 * way) * random.Between(.4, 1);
    buffer.Add(at + now,
               sing({.seconds = length,
                     .hz = {{0, hz * .8}, {length * .35, hz * 1.15}, {length, hz * .9}},
                     .loudness = {{0, 0}, {length * .2, 1}, {length * .7, .7}, {length, 0}},
                     .throat = kGooseThroat,
                     .edge = 0.8,
                     .breath = 0.06,
                     .rasp = {{0, .12}}},
                    random),
               loud, mix(-0.8, 0.8, way));
  }
}

void addCricket(StereoBuffer& buffer, double hz, double gain, double side, SoundRandom& random) {
  const double length = buffer.Seconds();
  // A buffer too short for one song gives 0, and the loop that divides by songs does not run.
  const int songs = int(length * random.Between(1.5, 2.1));
  const Signal mood = smoothNoise(buffer.span, 5, random.Seed());
  for (int k = 0; k < songs; ++k) {
    const double start = k * length / songs + random.Between(0, 0.03), will = mood[size_t(frames(start)) % mood.size()];
    for (int rasp = 0; rasp < 3; ++rasp) {
      const double pitch = hz * random.Vary(1, 0.003);
      // Rasps of 26 ms start 42 ms apart, which leaves gaps of 16 ms, and grow from 0.7 to 1.
      // Where will is 0, 30% of the loudness remains.
      buffer.Add(start + 0.042 * rasp, chirp(0.026, {{0, pitch}, {0.026, pitch * .985}}, 1, random),
                 gain * (0.7 + 0.15 * rasp) * (0.3 + 0.7 * will), side);
    }
  }
}
