// Ambient loops for each season and weather. The second argument of layer() is the loudness, balanced against the other
// layers. Quiet weathers have long loops, because repeated bird calls would be noticed.

#include <array>

#include "Sound.h"
#include "instruments/Percussion.h"
#include "instruments/Score.h"
#include "nature/Birds.h"
#include "nature/Thunder.h"
#include "nature/Water.h"
#include "nature/Wind.h"
#include "synthesis/Loudness.h"
#include "synthesis/Reverb.h"

namespace {

// Makes everything in the buffer sound distant.
void moveAway(StereoBuffer& buffer, double brightness, double echo) {
  // Works on the whole buffer, so it has to come after everything that the layer adds; later
  // additions would stay near and dry. The echo is darker than the sound itself: a brightness of
  // 5200 gives the reverb 3120, and an echo of 0.2 is passed on as 0.4.
  lowPass(buffer, brightness);
  addReverb(buffer, 1.8, brightness * 0.6, 2 * echo);
}

StereoBuffer sunny() {
  // All layers of a sound draw from this one generator in turn. One more draw in a layer changes
  // the values that the layers after it get, so even a small edit can alter more than its own
  // layer.
  SoundRandom random(101);
  StereoBuffer island(71, true);
  layer(island, -30.5, [&](StereoBuffer& sea) { addSurf(sea, 9, 0.35, 1, random); });
  layer(island, -34, [&](StereoBuffer& palms) { addLeaves(palms, 1500, 0.5, 3.2, random); });
  layer(island, -36, [&](StereoBuffer& air) { addAir(air, 180, 420, 0.8, 4, random); });
  // The start times are written by hand and interleave the species. They all lie inside the 71
  // seconds of the buffer, and a new time should too.
  layer(island, -29, [&](StereoBuffer& birds) {
    for (const double at : {1.2, 17.4, 39.8, 43.1, 61.5}) addSong(birds, at, kWarbler, 1, -0.6, random);
    for (const double at : {5.1, 7.0, 20.9, 33.6, 52.0, 54.3}) addSong(birds, at, kFeeOo, 0.7, 0.7, random);
    for (const double at : {12.6, 29.4, 57.9}) addSong(birds, at, kWren, 0.6, 0.2, random);
    // The side is drawn anew for each call, so the chatter comes from two places in no fixed
    // pattern.
    for (const double at : {3.3, 9.8, 10.9, 15.2, 22.6, 26.3, 36.7, 47.5, 49.2, 65.4})
      addChatter(birds, at, 0.45, random.Unit() < 0.5 ? 0.4 : -0.3, random);
    moveAway(birds, 5200, 0.2);
  });
  // A lower brightness and more echo than for the songbirds, 2600 and 0.35 against 5200 and 0.2,
  // place the gulls farther away.
  layer(island, -32, [&](StereoBuffer& gulls) {
    addGull(gulls, 3.9, 0.7, -0.3, random);
    addGull(gulls, 13.9, 1, 0.4, random);
    addGull(gulls, 45.2, 0.5, 0.1, random);
    addGull(gulls, 68.0, 0.8, -0.5, random);
    moveAway(gulls, 2600, 0.35);
  });
  return island;
}

StereoBuffer calm() {
  SoundRandom random(102);
  StereoBuffer island(67, true);
  layer(island, -27, [&](StereoBuffer& sea) { addSurf(sea, 9, 0.12, 1, random); });
  // The comma runs the two calls from left to right, so the water is in the buffer before it is
  // moved away.
  layer(island, -33, [&](StereoBuffer& shore) { addWater(shore, 14, 520, 3, 1, random), moveAway(shore, 1800, 0.1); });
  layer(island, -35, [&](StereoBuffer& air) { addAir(air, 150, 330, 0.8, 5, random); });
  // Two crickets of different pitch, one on each side. The brightness of 4500 lies just above
  // their 4150 and 4480, so a much lower value would take away the chirps themselves.
  layer(island, -36, [&](StereoBuffer& crickets) {
    addCricket(crickets, 4150, 1, -0.7, random);
    addCricket(crickets, 4480, 0.6, 0.6, random);
    moveAway(crickets, 4500, 0.12);
  });
  layer(island, -32, [&](StereoBuffer& doves) {
    addDove(doves, 3.5, 1, 0.5, random);
    addDove(doves, 13.2, 0.8, 0.5, random);
    addDove(doves, 16.6, 0.5, -0.6, random);
    for (const double at : {31.9, 35.0, 58.4}) addDove(doves, at, 0.7, 0.3, random);
    addDove(doves, 47.3, 0.4, -0.7, random);
    moveAway(doves, 1500, 0.3);
  });
  return island;
}

StereoBuffer autumn() {
  SoundRandom random(103);
  StereoBuffer island(66, true);
  layer(island, -27, [&](StereoBuffer& trees) { addLeaves(trees, 1300, 0.75, 2.4, random); });
  layer(island, -29, [&](StereoBuffer& air) { addAir(air, 200, 620, 1.1, 3, random); });
  layer(island, -29, [&](StereoBuffer& sea) { addSurf(sea, 9, 0.25, 1, random); });
  layer(island, -35, [&](StereoBuffer& ground) {  // dry leaves on the path
    // Each of the 21 hops is a quick run of nine bursts that begins anywhere in the loop.
    for (int hop = 0; hop < 21; ++hop) {
      double at = random.Between(0, 66), side = random.Between(-0.8, 0.8);
      // The time advances by 0.03 to 0.13 after each burst. Eight gaps separate the first burst
      // from the last, so a hop lasts between 0.24 and 1.04 seconds.
      for (int k = 0; k < 9; ++k, at += random.Between(0.03, 0.13)) {
        // These values are drawn into variables first because C++ does not fix the order in which
        // the arguments of a call are evaluated. Several draws inside the call could give another
        // sound with another compiler.
        const double loud = random.Unit(), fall = random.Between(.006, .02), hz = random.Between(1400, 3000);
        // The side moves by 0.05 before each burst, so a hop that starts from -0.8 ends at -0.35.
        ground.Add(at, noiseBurst(hz, 1.2, 0.002, fall, loud, random), 1, side += 0.05);
      }
    }
  });
  layer(island, -31, [&](StereoBuffer& geese) { addGeese(geese, 9, 5.5, random), moveAway(geese, 1700, 0.4); });
  layer(island, -35, [&](StereoBuffer& birds) {
    for (const double at : {2.5, 18.2, 30.6, 33.9, 56.1}) addSong(birds, at, kRobin, 1, 0.6, random);
    moveAway(birds, 3800, 0.3);
  });
  return island;
}

StereoBuffer winter() {
  SoundRandom random(104);
  StereoBuffer island(69, true);
  layer(island, -26, [&](StereoBuffer& air) { addAir(air, 170, 480, 1.4, 3.8, random); });
  layer(island, -29, [&](StereoBuffer& sea) { addSurf(sea, 9, 0.05, 1, random); });
  // The fourth argument sets howling layers apart from plain wind: in these weathers it is 7 to 14
  // for howls and 0.8 to 1.8 for the others.
  layer(island, -39, [&](StereoBuffer& roof) { addAir(roof, 620, 900, 9, 4.6, random); });  // faint wind under a roof
  layer(island, -36, [&](StereoBuffer& birds) {
    for (const double at : {4.0, 4.9, 15.5, 36.2, 50.8, 51.6}) addSong(birds, at, kTit, 1, -0.5, random);
    for (const double at : {11.0, 43.7}) addSong(birds, at, kRobin, 0.7, 0.6, random);
    moveAway(birds, 3600, 0.2);
  });
  layer(island, -38, [&](StereoBuffer& icicles) {  // drops falling on ice
    const Material ice{{1, 1, .35}, {2.76, .35, .16}, {5.4, .1, .08}};
    scatter(icicles, 0.45, random, [&](double at) {
      // The pitches lie 2, 2, 3 and 2 semitones apart, a pentatonic scale, so drops that ring
      // together never clash by a semitone. The argument of Below has to match the number of
      // pitches, since the index is not checked.
      const double pitch = std::array{84, 86, 88, 91, 93}[size_t(random.Below(5))];
      const double side = random.Between(-.8, .8);
      icicles.Add(at, strike(ice, pitchToHz(pitch), 0.0004, random.Between(.3, 1), random), 1, side);
    });
    // Comes after scatter, so that all drops share one reverb.
    addReverb(icicles, 1.2, 3500, 0.2);
  });
  return island;
}

StereoBuffer lightRain() {
  SoundRandom random(105);
  StereoBuffer island(20, true);
  layer(island, -25.5, [&](StereoBuffer& rain) {
    addRain(rain, {.veil = 0.10, .veilHz = 2300, .leafDrops = 110, .leafHz = 1900, .puddles = 24}, random);
  });
  layer(island, -33, [&](StereoBuffer& sea) { addSurf(sea, 3, 0.1, 1, random); });
  layer(island, -35, [&](StereoBuffer& birds) {
    for (const double at : {6.5, 14.1}) addSong(birds, at, kFeeOo, 1, 0.6, random);
    moveAway(birds, 3000, 0.3);
  });
  return island;
}

StereoBuffer heavyRain() {
  SoundRandom random(106);
  StereoBuffer island(20, true);
  layer(island, -24.5, [&](StereoBuffer& rain) {
    // From light rain through heavy rain to the two storms the veil grows from 0.10 over 0.5 and
    // 0.6 to 0.8, while veilHz falls from 2300 to 1300. Keep both directions when adding a rain
    // between them.
    addRain(rain, {.veil = 0.5, .veilHz = 1700, .leafDrops = 420, .leafHz = 1500, .puddles = 45}, random);
  });
  layer(island, -31, [&](StereoBuffer& gusts) { addAir(gusts, 220, 640, 1.2, 2.2, random); });
  layer(island, -33, [&](StereoBuffer& gutter) { addWater(gutter, 70, 620, 2.6, 1, random); });
  return island;
}

StereoBuffer gale() {
  SoundRandom random(107);
  StereoBuffer island(20, true);
  layer(island, -26, [&](StereoBuffer& air) { addAir(air, 210, 700, 1.6, 1.9, random); });
  layer(island, -33, [&](StereoBuffer& howl) { addAir(howl, 380, 760, 7, 2.6, random); });
  layer(island, -28, [&](StereoBuffer& palms) { addLeaves(palms, 1500, 0.6, 1.3, random); });
  layer(island, -28, [&](StereoBuffer& sea) { addSurf(sea, 4, 0.5, 1, random); });
  layer(island, -35, [&](StereoBuffer& canvas) {  // a flapping awning
    for (const double gust : {2.6, 8.8, 15.1})
      for (double at = gust, end = gust + random.Between(1, 2); at < end; at += random.Between(0.07, 0.16)) {
        const double loud = random.Between(.4, 1);
        canvas.Add(at, noiseBurst(random.Between(260, 520), 0.9, 0.006, 0.025, loud, random), 1, -0.4);
      }
  });
  return island;
}

StereoBuffer snowstorm() {
  SoundRandom random(108);
  StereoBuffer island(22, true);
  layer(island, -25, [&](StereoBuffer& air) { addAir(air, 170, 520, 1.6, 2.3, random); });
  layer(island, -31, [&](StereoBuffer& howl) { addAir(howl, 330, 690, 9, 2.8, random); });
  layer(island, -35, [&](StereoBuffer& chimney) { addAir(chimney, 560, 1050, 14, 3.4, random); });
  // The leaf sound serves as blown snow here, with a higher second argument and a smaller third
  // one than for trees: 2600 and 0.15 against 1300 to 1500 and 0.5 to 0.75.
  layer(island, -37, [&](StereoBuffer& powder) { addLeaves(powder, 2600, 0.15, 1.7, random); });
  return island;
}

// Distant thunder for the background.
void addDistantThunder(StereoBuffer& buffer, double at, SoundRandom& random) {
  // The thunder gets its reverb in a buffer of its own, so whatever the target already holds stays
  // without it. Its two channels are then added halfway to the left and right, which keeps the
  // distant sound narrower than the original.
  StereoBuffer far = thunder(6, 2400, 4000, random);
  addReverb(far, 3, 300, 0.3);
  buffer.Add(at, far.left, 1, -0.5);
  buffer.Add(at, far.right, 1, 0.5);
}

StereoBuffer stormOne() {
  SoundRandom random(109);
  StereoBuffer island(22, true);
  layer(island, -25.5, [&](StereoBuffer& rain) {
    addRain(rain, {.veil = 0.6, .veilHz = 1500, .leafDrops = 380, .leafHz = 1400, .puddles = 30}, random);
  });
  layer(island, -28, [&](StereoBuffer& air) { addAir(air, 200, 680, 1.5, 2, random); });
  layer(island, -31, [&](StereoBuffer& sea) { addSurf(sea, 4, 0.4, 1, random); });
  layer(island, -29, [&](StereoBuffer& sky) { addDistantThunder(sky, 9, random); });
  return island;
}

StereoBuffer stormTwo() {
  SoundRandom random(110);
  StereoBuffer island(24, true);
  layer(island, -26.5, [&](StereoBuffer& rain) {
    addRain(rain, {.veil = 0.8, .veilHz = 1300, .leafDrops = 300, .leafHz = 1300, .puddles = 20}, random);
  });
  layer(island, -27, [&](StereoBuffer& air) { addAir(air, 190, 760, 1.8, 1.6, random); });
  layer(island, -33, [&](StereoBuffer& howl) { addAir(howl, 360, 800, 7, 2.4, random); });
  layer(island, -28, [&](StereoBuffer& sea) { addSurf(sea, 5, 0.6, 1, random); });
  // Both thunders belong to one layer, so they are balanced together and keep their relation to
  // each other. They draw different values from the generator and so are not copies.
  layer(island, -28, [&](StereoBuffer& sky) { addDistantThunder(sky, 4, random), addDistantThunder(sky, 15, random); });
  return island;
}

// All ambiences share this kind, so a change here affects each of them, while the layers keep the
// balance within a sound.
constexpr SoundKind kAmbience{false, -24, -9, 0.25};

}  // namespace

// The table holds the functions themselves, not their results, so listing a sound does not render
// it.
const std::vector<Sound> kSounds = {
    {"AMB_Sunny", kAmbience, sunny},         {"AMB_Calm", kAmbience, calm},
    {"AMB_Autumn", kAmbience, autumn},       {"AMB_Winter", kAmbience, winter},
    {"AMB_LightRain", kAmbience, lightRain}, {"AMB_HeavyRain", kAmbience, heavyRain},
    {"AMB_Gale", kAmbience, gale},           {"AMB_Snowstorm", kAmbience, snowstorm},
    {"AMB_Storm1", kAmbience, stormOne},     {"AMB_Storm2", kAmbience, stormTwo},
};
