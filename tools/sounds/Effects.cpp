// Sounds of the interface, rewards, the cockerel and thunder.

#include "Sound.h"
#include "instruments/Percussion.h"
#include "instruments/Strings.h"
#include "instruments/Whistle.h"
#include "nature/Animals.h"
#include "nature/Thunder.h"
#include "nature/Voice.h"
#include "nature/Water.h"
#include "synthesis/Loudness.h"
#include "synthesis/Reverb.h"

namespace {

StereoBuffer touchDown() {
  SoundRandom random(11);
  StereoBuffer buffer(0.055);
  // The knock and the noise start together and are mixed, so they are heard as one touch.
  buffer.Add(0, strike(kWood, pitchToHz(79), 0.0009, 1, random));
  buffer.Add(0, noiseBurst(1500, 0.8, 0.001, 0.004, 0.25, random));  // the touch itself
  return buffer;
}

StereoBuffer press() {
  SoundRandom random(12);
  StereoBuffer buffer(0.145);
  buffer.Add(0, strike(kHollowWood, pitchToHz(72), 0.0012, 1, random));  // a fifth below the sound of touching down
  // An octave below the strike above, to give the press more weight than touching down.
  buffer.Add(0, strike(kWood, pitchToHz(60), 0.003, 0.9, random));
  buffer.Add(0.001, noiseBurst(900, 0.8, 0.001, 0.006, 0.2, random));
  return buffer;
}

StereoBuffer swipe() {
  StereoBuffer buffer(0.42);
  // The push starts and ends at 0, so the swipe has no click at either end. It is strongest at
  // 0.12 seconds, shortly before the sweep reaches its highest frequency at 0.16.
  const Curve sweep{{0, 480}, {.16, 1700}, {.42, 620}}, push{{0, 0}, {.12, 1}, {.2, .7}, {.42, 0}};
  const WhiteNoise hiss(21), folds(22);
  // The filters carry state from sample to sample, so they live outside the function that computes
  // a sample.
  Filter cloth(600, 1.1), body(330, 0.8);
  OnePoleLowPass flap(38), soft(4000);
  buffer.Add(0, render(buffer.span, [&](int i) {
               // Heavily smoothed noise makes the loudness flutter like folds of cloth. Smoothing
               // leaves little of the noise, hence the factor 11, and the 0.35 keeps the hiss from
               // dropping out between flutters.
               const double t = i / kRate, ripple = 0.35 + 11 * std::abs(flap(folds(i)));
               // Tuning the filter on every 16th sample is enough for a slow sweep. Sample 0 is
               // among them, so the sweep starts at 480 and not at the 600 given above.
               if (i % 16 == 0) cloth.Tune(sweep(t), 1.1);
               return push(t) * ripple * soft(cloth.BandPass(hiss(i)) + 0.5 * body.BandPass(hiss(i)));
             }));
  return buffer;
}

StereoBuffer storePop() {
  SoundRandom random(30);
  StereoBuffer buffer(0.085);
  const double hz = pitchToHz(72);
  buffer.Add(0, bubble(hz, 0.13, 1));
  buffer.Add(0.001, bubble(hz * 1.9, 0.08, 0.22));
  buffer.Add(0, noiseBurst(1300, 0.9, 0.0015, 0.003, 0.12, random));
  return buffer;
}

StereoBuffer pickup() {
  SoundRandom random(41);
  StereoBuffer buffer(0.34);
  buffer.Add(0, noiseBurst(750, 0.8, 0.05, 0.035, 0.5, random));  // earth and straw
  // The two knocks rise from 262 to 392 Hz, about a fifth, which suggests lifting.
  buffer.Add(0.02, strike(kHollowWood, 262, 0.0018, 0.6, random));
  buffer.Add(0.095, strike(kHollowWood, 392, 0.0014, 0.85, random));
  buffer.Add(0.11, noiseBurst(1500, 0.8, 0.03, 0.03, 0.16, random));
  return buffer;
}

StereoBuffer putdown() {
  SoundRandom random(42);
  StereoBuffer buffer(0.5);
  buffer.Add(0, drum(eDeep, 1, random), 0.4);
  buffer.Add(0.002, strike(kHollowWood, 220, 0.0014, 1, random));
  buffer.Add(0.002, strike(kWood, 330, 0.0012, 0.7, random));
  buffer.Add(0.001, strike(kWood, 540, 0.0007, 0.6, random));
  buffer.Add(0.055, strike(kWood, 294, 0.0014, 0.4, random));  // the second impact
  // Small crackles follow the impact with gaps of 0.008 to 0.03 seconds, about ten in all. Their
  // loudness falls from 0.27 at 0.015 seconds to about 0.05 near 0.2; since the loop stops before
  // 0.24, it stays above 0.
  for (double at = 0.015; at < 0.2; at += random.Between(0.008, 0.03)) {
    // Drawn before the call because the frequency is drawn among its arguments, whose order of
    // evaluation C++ leaves open.
    const double fall = random.Between(.003, .008);
    buffer.Add(at, noiseBurst(random.Between(700, 2200), 1.4, 0.0008, fall, 1.2 * (0.24 - at), random));
  }
  return buffer;
}

StereoBuffer positiveSmall() {
  SoundRandom random(51);
  StereoBuffer buffer(0.95);
  buffer.Add(0, kalimba(pitchToHz(79), 0.8, random), 1, -0.1);
  // The second note is five semitones above the first, with a softer one below it that starts at
  // the same moment.
  buffer.Add(0.095, kalimba(pitchToHz(84), 1, random), 1, 0.1);
  buffer.Add(0.095, kalimba(pitchToHz(76), 0.35, random), 1, 0.1);
  addReverb(buffer, 0.8, 3500, 0.14);
  return buffer;
}

StereoBuffer positiveLarge() {
  SoundRandom random(52);
  StereoBuffer buffer(1.9);
  layer(buffer, -20, [&](StereoBuffer& run) {
    const double pitches[] = {72, 76, 79, 81, 84, 88};
    double at = 0;
    for (const double pitch : pitches) {
      // The run gets louder and moves from left to right as it climbs: pitch 72 has strength 0.65
      // and side -0.4, pitch 88 has about 0.92 and 0.4. The pitches are doubles, so the division
      // by 3 keeps its fraction.
      run.Add(at, kalimba(pitchToHz(pitch), 0.65 + 0.05 * (pitch - 72) / 3, random), 1, (pitch - 80) / 20);
      // Uneven steps of about 0.082 sound played by hand. The sixth note starts near 0.41,
      // together with the strum at 0.4.
      at += random.Vary(0.082, 0.08);
    }
  });
  layer(buffer, -23, [&](StereoBuffer& ukulele) {
    strum(ukulele, 0.4, "0003", true, 0.9, 0.9, random);
    addUkuleleBody(ukulele);
  });
  layer(buffer, -30, [&](StereoBuffer& shells) {
    for (int k = 0; k < 9; ++k) {
      // Made in a statement of its own, so that its random draws come before the one for the start
      // time. The strength falls from 1/2 to 1/10; 1.0 avoids an integer division, which would
      // give 0.
      const Signal shell = strike(kShell, random.Between(1700, 2900), 0.0003, 1.0 / (2 + k), random);
      shells.Add(0.38 + 0.02 * k + random.Between(0, 0.02), shell);
    }
  });
  addReverb(buffer, 0.9, 3500, 0.14);
  return buffer;
}

// The first bar of the music, played by all instruments.
StereoBuffer levelUp() {
  SoundRandom random(53);
  // Turns beats into seconds for every instrument. Start times have to go through it, or a part
  // would drift from the others where the speed changes after beat 4.
  const Tempo tempo(152, 0.54, {{0, 1}, {4, 1}, {5, .94}, {8, .9}});
  StereoBuffer buffer(3.0);
  layer(buffer, -20, [&](StereoBuffer& flute) {
    flute.Add(0.02, whistle(tune("G5! E5:.5 G5:.5 A5 B5 | C6:2.2!"), tempo, 2.95, random), 1, 0.15);
  });
  layer(buffer, -21, [&](StereoBuffer& tines) {
    for (const Note& note : tune("G5 E5:.5 G5:.5 A5 B5 | C6:.33! E6:.33 G6:.34 C6:1")) {
      // The tines play an octave below the written notes.
      tines.Add(tempo(note.beat) + 0.02, kalimba(pitchToHz(note.pitch - 12), note.strength, random), 1, -0.3);
      // From beat 4, where the closing notes begin, the written octave is added softly and
      // slightly later.
      if (note.beat >= 4) tines.Add(tempo(note.beat) + 0.03, kalimba(pitchToHz(note.pitch), 0.5, random), 1, -0.2);
    }
  });
  layer(buffer, -21, [&](StereoBuffer& ukulele) {
    const struct {
      double beat;
      const char* frets;
      bool down;
      double held;
    } strokes[] = {{0, "0003", true, .3}, {1, "0003", true, .12},    {1.5, "0003", false, .12}, {2, "2010", true, .3},
                   {3, "0232", true, .3}, {3.5, "0232", false, .15}, {4, "0003", true, 1.2}};
    // Only the last stroke has full strength. Comparing doubles with == works because the beat
    // comes straight from the table, where 4 is exact.
    for (const auto& stroke : strokes)
      strum(ukulele, tempo(stroke.beat) + 0.015, stroke.frets, stroke.down, stroke.held, stroke.beat == 4 ? 1 : 0.8,
            random);
    // Treats the buffer as a whole, so it follows the last stroke.
    addUkuleleBody(ukulele);
  });
  layer(buffer, -23, [&](StereoBuffer& drums) {
    for (const double beat : {0.0, 2.0, 4.0}) drums.Add(tempo(beat) + 0.02, drum(eDeep, 0.9, random));
    for (const double beat : {1.0, 1.5, 3.0}) drums.Add(tempo(beat) + 0.02, drum(eOpen, 0.7, random));
    // The taps grow from 0.71 to 0.77 and lead into the deep drum on beat 4.
    for (const double beat : {3.25, 3.5, 3.75}) drums.Add(tempo(beat) + 0.02, drum(eTap, 0.3 + beat / 8, random));
  });
  addReverb(buffer, 1.0, 3800, 0.14);
  return buffer;
}

// A cockerel's crow, with a short call before and after it.
StereoBuffer cockerel() {
  SoundRandom random(61);
  StereoBuffer buffer(3.0);
  const std::vector<Formant> throat{{900, 450, .55}, {1800, 650, 1}, {3000, 800, .45}};
  // Curve times count from the start of the syllable. The hz and loudness curves end exactly at
  // its length, so a change of `seconds` has to move their last points as well.
  struct Syllable {
    double at, seconds;
    Curve hz, loudness, rasp;
  };
  // The syllables leave short silences: the first ends at 0.26 and the next starts at 0.33. A
  // longer syllable needs later start times for those that follow.
  const Syllable crow[] = {
      {.05, .21, {{0, 560}, {.08, 690}, {.21, 620}}, {{0, 0}, {.04, .6}, {.15, .55}, {.21, 0}}, {{0, .3}, {.21, .22}}},
      {.33, .16, {{0, 690}, {.06, 840}, {.16, 800}}, {{0, 0}, {.02, .85}, {.11, .8}, {.16, 0}}, {{0, .1}, {.06, .01}}},
      {.53,
       .38,
       {{0, 740}, {.07, 860}, {.25, 900}, {.38, 850}},
       {{0, 0}, {.04, 1}, {.28, .95}, {.38, 0}},
       {{.2, .01}, {.27, .2}, {.38, .25}}},
      {.95,
       1.25,  // the long note, which breaks once
       {{0, 760}, {.07, 890}, {.33, 905}, {.36, 1190}, {.43, 1170}, {.465, 880}, {.95, 850}, {1.05, 700}, {1.25, 540}},
       {{0, 0}, {.05, 1}, {.6, .95}, {.95, .8}, {1.12, .5}, {1.25, 0}},
       {{0, .12}, {.07, .008}, {.92, .012}, {1.04, .28}, {1.25, .3}}},
  };
  for (const Syllable& part : crow)
    buffer.Add(part.at, sing({.seconds = part.seconds,
                              .hz = part.hz,
                              .loudness = part.loudness,
                              .throat = throat,
                              .edge = 0.5,
                              .breath = 0.05,
                              .rasp = part.rasp},
                             random));
  // The crow ends at 2.20, so the clucks stand alone after it.
  buffer.Add(2.46, cluck(0.1, random), 0.25);
  buffer.Add(2.66, cluck(0.0, random), 0.18);
  addReverb(buffer, 1.1, 2400, 0.16);
  // Filtering after the reverb dulls the echo together with the voice.
  lowPass(buffer, 4800);
  return buffer;
}

StereoBuffer thunderNear() {
  SoundRandom random(71);
  StereoBuffer buffer = thunder(4.6, 320, 1400, random);
  addReverb(buffer, 2.2, 700, 0.16);
  return buffer;
}

StereoBuffer thunderRolling() {
  SoundRandom random(72);
  StereoBuffer buffer = thunder(5.4, 800, 2300, random);
  addReverb(buffer, 2.6, 500, 0.2);
  return buffer;
}

// From near to far, the reverb of the three thunders gets longer (2.2, 2.6, 3.0), darker (700,
// 500, 380) and stronger (0.16, 0.2, 0.22).
StereoBuffer thunderFar() {
  SoundRandom random(73);
  StereoBuffer buffer = thunder(6.0, 1700, 3300, random);
  addReverb(buffer, 3.0, 380, 0.22);
  // Comes last, so the fade also covers the reverb and no sharp onset remains to make the thunder
  // seem near.
  fadeIn(buffer, 1.1);
  return buffer;
}

// Sounds of one kind share these values, so a change here moves both button sounds together.
constexpr SoundKind kTouch{true, -27.5, -6, 0.4};
constexpr SoundKind kPop{true, -31, -6, 0.4};  // plays up to 25 times a second
constexpr SoundKind kHand{true, -24.5, -6, 0.4};
constexpr SoundKind kJoy{true, -19.5, -6, 0.4};
constexpr SoundKind kThunder{true, -21.5, -6, 0.2};

}  // namespace

const std::vector<Sound> kSounds = {
    {"SFX_ButtonTouchDown", kTouch, touchDown},
    {"SFX_ButtonPress", kTouch, press},
    {"SFX_MenuSwipe", kHand, swipe},
    {"SFX_StorePop", kPop, storePop},
    {"SFX_Pickup", kHand, pickup},
    {"SFX_Putdown", kHand, putdown},
    {"SFX_PositiveSmall", kJoy, positiveSmall},
    {"SFX_PositiveLarge", kJoy, positiveLarge},
    {"SFX_LevelUpFanfare", kJoy, levelUp},
    {"SFX_Cockerel", kJoy, cockerel},
    {"SFX_Ligtning1", kThunder, thunderNear},
    {"SFX_Ligtning2", kThunder, thunderRolling},
    {"SFX_Ligtning3", kThunder, thunderFar},
};
