// Loops for buildings at work. They are quiet and have pauses, because many of them play at once in a village.

#include "Sound.h"
#include "instruments/Percussion.h"
#include "nature/Animals.h"
#include "nature/Fire.h"
#include "nature/Water.h"
#include "nature/Wind.h"
#include "synthesis/Curve.h"
#include "synthesis/Loudness.h"
#include "synthesis/Reverb.h"

namespace {

// One fire and nothing else, with no reverb. The seed is fixed, so the random choices repeat from
// run to run. The other scenes have seeds of their own, so changing the draws here does not alter
// them.
StereoBuffer campFire() {
  SoundRandom random(201);
  StereoBuffer buffer(11, true);
  addFire(buffer, 3, random);
  return buffer;
}

// One stroke of a saw: noise modulated by the teeth.
Signal sawStroke(double seconds, double hz, SoundRandom& random) {
  const WhiteNoise hiss(random.Seed());
  // Both curves are stretched to the length of the stroke, so a shorter stroke keeps its shape:
  // loudest at 60 percent of its time, with the teeth passing fastest at 50 percent.
  const Curve push{{0, 0}, {seconds * .2, .8}, {seconds * .6, 1}, {seconds, 0}},
      pace{{0, 60}, {seconds * .5, 150}, {seconds, 70}};
  Filter blade(hz, 1.1), board(720, 2);
  Filter teeth(520, 0.7);
  OnePoleLowPass wood(3200);
  // A running count of teeth. Adding the pace divided by the sample rate gives a smooth count
  // while the speed changes, and the callback relies on being called for one sample after another.
  double tooth = 0;
  return render({frames(seconds), false}, [&](int i) {
    const double t = i / kRate;
    tooth += pace(t) / kRate;
    // The fraction of the count is the place within a tooth. A quarter of the way in, the factor
    // is 0.35 + 0.75 cubed, about 0.77, down from 1.35 at the edge. The jump back up at each new
    // tooth makes the rasp.
    const double bite = 0.35 + std::pow(1 - (tooth - std::floor(tooth)), 3);
    // The high-pass comes after the two bands are summed, so it thins out the blade and the board
    // alike, and the low-pass then takes the edge off both.
    return push(t) * bite * wood(teeth.HighPass(blade.BandPass(hiss(i)) + 0.8 * board.BandPass(hiss(i))));
  });
}

StereoBuffer workshop() {
  SoundRandom random(202);
  StereoBuffer buffer(12, true);
  // Even strokes are brighter and louder, 2000 Hz at 0.5, and odd ones are the weaker way back,
  // 1500 Hz at 0.22. The first is cut to 0.5 * 0.6 = 0.3, as a careful start.
  for (int k = 0; k < 8; ++k)  // sawing, back and forth
    buffer.Add(0.4 + 0.46 * k, sawStroke(random.Vary(0.36, 0.1), k % 2 ? 1500 : 2000, random),
               (k % 2 ? 0.22 : 0.5) * (k == 0 ? 0.6 : 1));
  buffer.Add(4.35, strike(kHollowWood, 330, 0.0015, 0.5, random));  // the sawn piece falls
  buffer.Add(4.47, strike(kHollowWood, 392, 0.0015, 0.25, random));
  for (int k = 0; k < 5; ++k) {  // hammering in a peg, with rising pitch
    // One random delay for both strikes of a blow; drawing it twice would split the blow in two.
    // Pitches of the first strike are 300, 322, 344, 366 and 388.
    const double at = 6.1 + 0.43 * k + random.Between(0, 0.03);
    buffer.Add(at, strike(kWood, 300 + 22 * k, 0.0013, random.Vary(0.7, 0.15), random));
    buffer.Add(at, strike(kHollowWood, 170, 0.003, 0.35, random));
  }
  for (int k = 0; k < 3; ++k) buffer.Add(9.3 + 0.75 * k, noiseBurst(1700, 0.9, 0.25, 0.09, 0.16, random));  // a plane
  // Comes after all sounds are in the buffer, so that they share one room.
  addReverb(buffer, 0.5, 2400, 0.12);
  return buffer;
}

// All four layers draw from one generator in the order they are written. Moving a layer, or adding
// a draw to the pot, therefore also changes the knife and the spoon.
StereoBuffer kitchen() {
  SoundRandom random(203);
  StereoBuffer buffer(11, true);
  layer(buffer, -30, [&](StereoBuffer& pot) {
    const Signal boil = smoothNoise(pot.span, 1.1, random.Seed());
    scatter(pot, 42, random, [&](double at) {
      // Drawn before the call and not among its arguments, because C++ does not fix the order in
      // which arguments are evaluated, and a different order would hand the numbers to different
      // parameters. The modulo keeps the lookup inside the swell.
      const double loud = random.Unit() * boil[size_t(frames(at)) % boil.size()], rise = random.Between(.04, .16);
      pot.Add(at, bubble(random.Between(230, 720), rise, loud));
    });
  });
  layer(buffer, -37, [&](StereoBuffer& fire) { addFire(fire, 1.2, random); });
  layer(buffer, -28, [&](StereoBuffer& board) {
    for (const double start : {1.2, 2.6, 7.4})
      for (int k = 0; k < 6; ++k) {
        // The loudness and the finished knife sound each get a statement of their own, which fixes
        // the order of the draws: loudness, pitch, the strike itself, and then the delay.
        const double loud = random.Between(.6, 1);
        const Signal knife = strike(kWood, random.Vary(520, 0.06), 0.0009, loud, random);
        board.Add(start + 0.165 * k + random.Between(0, 0.02), knife);
      }
  });
  layer(buffer, -31, [&](StereoBuffer& spoon) {  // stirring, then a tap on the rim
    for (const double at : {4.6, 5.1, 5.62}) spoon.Add(at, noiseBurst(900, 1.4, 0.12, 0.09, 0.3, random));
    spoon.Add(6.3, strike(kClay, 690, 0.0008, 0.9, random));
    spoon.Add(6.5, strike(kClay, 690, 0.0008, 0.6, random));
    spoon.Add(9.8, strike(kClay, 520, 0.001, 0.5, random));
  });
  addReverb(buffer, 0.5, 2600, 0.1);
  return buffer;
}

StereoBuffer smithy() {
  SoundRandom random(204);
  StereoBuffer buffer(12, true);
  layer(buffer, -28, [&](StereoBuffer& anvil) {
    for (int k = 0; k < 6; ++k) {  // hammer blows, with bounces on the anvil
      // Blows fall 0.78 s apart from 0.8 s, each up to 0.03 s late. The last comes at 4.7 s, so
      // even its bounces are over before the bellows start at 6.3 s.
      const double at = 0.8 + 0.78 * k + random.Between(0, 0.03);
      const double loud = random.Vary(1, 0.15);
      anvil.Add(at, strike(kAnvil, random.Vary(1080, 0.01), 0.0007, loud, random));
      anvil.Add(at, strike(kWood, 210, 0.002, 0.8, random));
      if (k % 2) anvil.Add(at + 0.25, strike(kAnvil, 1310, 0.0008, 0.3, random));
      if (k % 2) anvil.Add(at + 0.36, strike(kAnvil, 1310, 0.0008, 0.16, random));
    }
    // Dulls blows and bounces together, so it has to stay behind the loop that adds them.
    lowPass(anvil, 3000);
  });
  layer(buffer, -31, [&](StereoBuffer& bellows) {
    // A long push of air, and one second later a shorter and weaker one. The last pair starts at
    // 10.1 and 11.1 s, within the 12 s of the buffer.
    for (const double at : {6.3, 8.2, 10.1}) {
      bellows.Add(at, noiseBurst(520, 0.8, 0.55, 0.16, 1, random));
      bellows.Add(at + 1.0, noiseBurst(800, 1.2, 0.25, 0.1, 0.3, random));
    }
  });
  layer(buffer, -33, [&](StereoBuffer& fire) { addFire(fire, 1.5, random); });
  addReverb(buffer, 0.7, 2400, 0.12);
  return buffer;
}

StereoBuffer hens() {
  SoundRandom random(205);
  StereoBuffer buffer(12, true);
  layer(buffer, -27, [&](StereoBuffer& talk) {
    const double pitch[] = {1, 0.88, 1.1};
    // Hens start 1.7 s apart and differ in the pitch factor. Each phrase has at least one cluck
    // because of the 1 added to the random count, and its clucks push the start of the next phrase
    // back.
    for (int hen = 0; hen < 3; ++hen)
      for (double at = hen * 1.7; at < 11.5 + hen * 0.3; at += random.Between(0.9, 3.2))
        for (int k = 1 + random.Below(4); k > 0; --k, at += random.Between(0.16, 0.34)) {
          const double loud = random.Between(.35, .8);
          talk.Add(at, cluck(0.25 * random.Unit() * pitch[hen], random), loud);
        }
    // Ends after five clucks, since the sixth would fall at 9.15 s, past the limit, and crowd the
    // full cluck at 9.2 s.
    for (double at = 8.2; at < 9.1; at += 0.19) talk.Add(at, cluck(0.1, random), 0.7);
    talk.Add(9.2, cluck(1, random), 1);
  });
  layer(buffer, -36, [&](StereoBuffer& straw) {
    for (const double start : {1.0, 3.9, 6.6, 10.4})
      for (int k = 0; k < 3; ++k)
        straw.Add(start + 0.21 * k, noiseBurst(1900, 0.8, 0.03, 0.035, random.Between(.5, 1), random));
  });
  addReverb(buffer, 0.4, 2600, 0.06);
  return buffer;
}

StereoBuffer goats() {
  SoundRandom random(206);
  StereoBuffer buffer(12, true);
  layer(buffer, -27, [&](StereoBuffer& talk) {
    talk.Add(1.1, bleat(285, 0.95, random), 1);
    talk.Add(2.6, bleat(350, 0.6, random), 0.55);  // a kid answers
    talk.Add(8.3, bleat(270, 0.75, random), 0.7);
    lowPass(talk, 3600);
  });
  layer(buffer, -33, [&](StereoBuffer& bell) {
    for (const double at : {0.5, 0.82, 4.4, 4.75, 5.0, 6.9, 10.2, 10.5}) {
      // The ring is made before its delay is drawn, so the order of the random numbers does not
      // depend on the compiler.
      const Signal ring = strike(kTinBell, 760, 0.0009, random.Between(.4, 1), random);
      bell.Add(at + random.Between(0, 0.05), ring);
    }
  });
  layer(buffer, -36, [&](StereoBuffer& grass) {  // grazing
    // One tear, then four chews from 0.5 s later, 0.36 s apart. For the first start that is 3.6 s,
    // then 4.1 to 5.18 s, which leaves a short rest before the next tear at 5.6 s.
    for (const double start : {3.6, 5.6, 9.6}) {
      grass.Add(start, noiseBurst(1900, 0.7, 0.07, 0.03, 1, random));
      for (int k = 0; k < 4; ++k) grass.Add(start + 0.5 + 0.36 * k, noiseBurst(850, 1, 0.05, 0.04, 0.45, random));
    }
  });
  addReverb(buffer, 0.4, 2600, 0.06);
  return buffer;
}

StereoBuffer bees() {
  SoundRandom random(207);
  StereoBuffer buffer(10, true);
  layer(buffer, -28, [&](StereoBuffer& hive) {
    for (int k = 0; k < 26; ++k) {
      const double loud = random.Between(.3, .7), seconds = random.Between(3.5, 6);
      // The 10.0 forces a floating-point division; with whole numbers, bee 3 would start at 1 s
      // and not at 1.15 s, and the bees would bunch up on full seconds. It also has to match the
      // length of the buffer.
      hive.Add(k * 10.0 / 26, bee(random.Between(175, 235), seconds, random), loud);
    }
    lowPass(hive, 2500);
  });
  layer(buffer, -30, [&](StereoBuffer& visitors) {
    visitors.Add(0.6, bee(228, 2.6, random), 0.9);
    visitors.Add(4.1, bee(205, 3.2, random), 0.7);
    visitors.Add(7.4, bee(246, 2.0, random), 1);
  });
  return buffer;
}

StereoBuffer stream() {
  SoundRandom random(208);
  StereoBuffer buffer(11, true);
  layer(buffer, -28, [&](StereoBuffer& brook) { addWater(brook, 380, 1350, 3.6, 1, random); });
  layer(buffer, -31, [&](StereoBuffer& flow) { addAir(flow, 700, 1200, 0.5, 0.8, random); });
  return buffer;
}

StereoBuffer fountain() {
  SoundRandom random(209);
  StereoBuffer buffer(10, true);
  layer(buffer, -29, [&](StereoBuffer& basin) { addWater(basin, 420, 1900, 2.6, 1, random); });
  layer(buffer, -32, [&](StereoBuffer& jet) {
    // Made once and used for both sounds below, so that the jet rises and falls as one. The ear
    // passed to each callback is what varies the noise.
    const Signal sway = smoothNoise(jet.span, 0.5, random.Seed());
    jet.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return leaves(jet.span, sway, 1700, 0.4, ear); });
    jet.Wide(0, 0.5, random.Seed(), [&](uint32_t ear) { return wind(jet.span, sway, 1200, 1700, 0.6, ear); });
  });
  addReverb(buffer, 0.6, 3000, 0.1);
  return buffer;
}

// Creaking timber, simulated as stick-slip impulses that excite resonances of the planks.
Signal creak(double seconds, double slowest, double fastest, SoundRandom& random) {
  // Longer than the creak by 0.2 s, in which no new slips happen and the resonances fade.
  Signal out(size_t(frames(seconds + 0.2)));
  constexpr double kPlanks[] = {265, 430, 710, 1180};
  std::vector<Filter> planks;
  for (const double hz : kPlanks) planks.emplace_back(hz, 13);
  // The fastest point falls at random between 30 and 60 percent of the time, so two creaks with
  // the same numbers still differ. The end is slower than the start, 34 * 0.8 = 27 slips per
  // second for the first creak of the wreck.
  const Curve pace{{0, slowest}, {seconds * random.Between(.3, .6), fastest}, {seconds, slowest * 0.8}};
  const Curve load{{0, 0}, {seconds * .25, .8}, {seconds * .7, 1}, {seconds, 0}};
  double slip = 0, next = 1;
  OnePoleLowPass age(1600);
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = double(i) / kRate;
    slip += t < seconds ? pace(t) / kRate : 0;
    double kick = 0;
    // The comma puts both assignments under the condition, so the threshold moves only when a slip
    // happens. The load scales the kick, which makes the creak swell and die away.
    if (slip >= next) kick = load(t) * random.Between(0.5, 1), next += random.Vary(1, 0.12);
    // A kick lasts a single sample; the low-pass rounds it off before it reaches the planks.
    const double push = age(kick);
    for (size_t k = 0; k < planks.size(); ++k) out[i] += float(4000 / kPlanks[k] * planks[k].BandPass(push));
  }
  return out;
}

StereoBuffer wreck() {
  SoundRandom random(210);
  StereoBuffer buffer(12, true);
  // The creaks get 0.2 s of ringing each and still stay apart: the longest, from 8.1 s, is over at
  // 10.2 s, before the knock at 10.6 s.
  layer(buffer, -30, [&](StereoBuffer& timber) {
    timber.Add(0.9, creak(1.5, 34, 118, random), 1);
    timber.Add(5.2, creak(0.9, 58, 185, random), 0.6);
    timber.Add(8.1, creak(1.9, 24, 82, random), 0.9);
    timber.Add(10.6, strike(kHollowWood, 140, 0.004, 0.5, random));
  });
  layer(buffer, -29, [&](StereoBuffer& hull) { addSurf(hull, 3, 0.5, 1, random); });
  layer(buffer, -32, [&](StereoBuffer& bilge) { addWater(bilge, 16, 380, 2.4, 1, random); });
  addReverb(buffer, 0.9, 1500, 0.15);
  return buffer;
}

// Mono, -26 LUFS with peaks up to -9 dBFS, and a low encoder quality. The table refers to this
// object and does not copy it, so it needs to outlive the table.
constexpr SoundKind kWorkplace{true, -26, -9, 0.2};

}  // namespace

// The one definition of the table that Sound.h declares, and so it is outside the unnamed
// namespace. A new scene needs its function above and a row here with an id of its own.
const std::vector<Sound> kSounds = {
    {"Idle_CampFire", kWorkplace, campFire}, {"Idle_Workshop", kWorkplace, workshop},
    {"Idle_Kitchen", kWorkplace, kitchen},   {"Idle_Smithy", kWorkplace, smithy},
    {"Idle_Hens", kWorkplace, hens},         {"Idle_Goats", kWorkplace, goats},
    {"Idle_Bees", kWorkplace, bees},         {"Idle_Stream", kWorkplace, stream},
    {"Idle_Fountain", kWorkplace, fountain}, {"Idle_Wreck", kWorkplace, wreck},
};
