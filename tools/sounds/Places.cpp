// What a place sounds like when somebody is at work there. Quiet, with pauses: a village is full of them at once.

#include "Sound.h"
#include "instruments/Struck.h"
#include "nature/Animals.h"
#include "nature/Fire.h"
#include "nature/Water.h"
#include "nature/Wind.h"
#include "synthesis/Curve.h"
#include "synthesis/Loudness.h"
#include "synthesis/Room.h"

namespace {

// The plainest of the ten scenes, and the pattern for the others: a generator with its own fixed
// seed, a stage of a set length, sounds added to it, and the stage returned. A draw added or
// removed shifts every later draw in the same scene, but leaves the other scenes as they were,
// since none shares a generator.
Stage campFire() {
  RandomSequence random(201);
  Stage place(11, true);
  addFire(place, 3, random);
  return place;
}

// One push or pull of a saw: teeth that catch in the wood one after another.
Signal sawStroke(double seconds, double hz, RandomSequence& random) {
  const Hiss hiss(random.Seed());
  // The push starts and ends at zero, so a stroke has no click at its edges. The pace counts teeth
  // per second: 60 at the start, 150 halfway, 70 at the end.
  const Curve push{{0, 0}, {seconds * .2, .8}, {seconds * .6, 1}, {seconds, 0}},
      pace{{0, 60}, {seconds * .5, 150}, {seconds, 70}};
  Filter blade(hz, 1.1), board(720, 2);
  Filter teeth(520, 0.7);
  Soften wood(3200);
  // Teeth passed so far, with the position inside the current tooth as the fraction. It is summed
  // sample by sample because the pace changes. Like the filters it carries state, so the samples
  // have to be computed in order.
  double tooth = 0;
  return render({frames(seconds), false}, [&](int i) {
    const double t = i / kRate;
    tooth += pace(t) / kRate;
    // Each tooth bites hard and lets go: the factor is 1.35 as a tooth begins, 0.35 + 0.125 =
    // 0.475 halfway through it, and close to 0.35 before the next. The 0.35 keeps some hiss
    // between the teeth.
    const double bite = 0.35 + std::pow(1 - (tooth - std::floor(tooth)), 3);
    return push(t) * bite * wood(teeth.Above(blade.Around(hiss(i)) + 0.8 * board.Around(hiss(i))));
  });
}

// Four jobs one after another: sawing from 0.4 s, the piece falling at 4.35 s, the peg from 6.1 s
// and the plane from 9.3 s. The last saw stroke starts at 0.4 + 0.46 * 7 = 3.62 s and lasts about
// 0.36 s, so it is over before the piece falls.
Stage workshop() {
  RandomSequence random(202);
  Stage place(12, true);
  for (int k = 0; k < 8; ++k)  // sawing, back and forth
    place.Add(0.4 + 0.46 * k, sawStroke(random.About(0.36, 0.1), k % 2 ? 1500 : 2000, random),
              (k % 2 ? 0.22 : 0.5) * (k == 0 ? 0.6 : 1));
  place.Add(4.35, strike(kHollowWood, 330, 0.0015, 0.5, random));  // the piece falls off
  place.Add(4.47, strike(kHollowWood, 392, 0.0015, 0.25, random));
  for (int k = 0; k < 5; ++k) {  // a peg goes in, its pitch rising as it tightens
    // Drawn once and used for both strikes, so that wood and hollow body sound as one blow. Only
    // the first climbs, from 300 to 388; the second stays at 170.
    const double at = 6.1 + 0.43 * k + random.Between(0, 0.03);
    place.Add(at, strike(kWood, 300 + 22 * k, 0.0013, random.About(0.7, 0.15), random));
    place.Add(at, strike(kHollowWood, 170, 0.003, 0.35, random));
  }
  for (int k = 0; k < 3; ++k) place.Add(9.3 + 0.75 * k, puff(1700, 0.9, 0.25, 0.09, 0.16, random));  // a plane
  addRoom(place, 0.5, 2400, 0.12);
  return place;
}

Stage kitchen() {
  RandomSequence random(203);
  Stage place(11, true);
  layer(place, -30, [&](Stage& pot) {
    // A slow swell that scales the loudness of the bubbles, so the pot boils up and calms down.
    // The modulo in the lookup keeps the index valid for a bubble at the very end.
    const Signal boil = wander(pot.span, 1.1, random.Seed());
    scatter(pot, 42, random, [&](double at) {
      pot.Add(at, bubble(random.Between(230, 720), random.Between(.04, .16),
                         random.Unit() * boil[size_t(frames(at)) % boil.size()]));
    });
  });
  layer(place, -37, [&](Stage& fire) { addFire(fire, 1.2, random); });
  // Three runs of six cuts, 0.165 s apart. The run from 2.6 s ends near 3.45 s, well before the
  // spoon starts at 4.6 s.
  layer(place, -28, [&](Stage& board) {
    for (const double start : {1.2, 2.6, 7.4})
      for (int k = 0; k < 6; ++k)
        board.Add(start + 0.165 * k + random.Between(0, 0.02),
                  strike(kWood, random.About(520, 0.06), 0.0009, random.Between(.6, 1), random));
  });
  layer(place, -31, [&](Stage& spoon) {  // round the pot, and a tap on its rim
    for (const double at : {4.6, 5.1, 5.62}) spoon.Add(at, puff(900, 1.4, 0.12, 0.09, 0.3, random));
    spoon.Add(6.3, strike(kClay, 690, 0.0008, 0.9, random));
    spoon.Add(6.5, strike(kClay, 690, 0.0008, 0.6, random));
    spoon.Add(9.8, strike(kClay, 520, 0.001, 0.5, random));
  });
  addRoom(place, 0.5, 2600, 0.1);
  return place;
}

Stage smithy() {
  RandomSequence random(204);
  Stage place(12, true);
  layer(place, -28, [&](Stage& anvil) {
    for (int k = 0; k < 6; ++k) {  // a blow on the iron, then the hammer dances on the anvil
      const double at = 0.8 + 0.78 * k + random.Between(0, 0.03);
      anvil.Add(at, strike(kAnvil, random.About(1080, 0.01), 0.0007, random.About(1, 0.15), random));
      anvil.Add(at, strike(kWood, 210, 0.002, 0.8, random));
      // Only every second blow bounces. The bounces come 0.25 s and 0.36 s after it and get
      // weaker, and both fit before the next blow, which is at least 0.75 s away.
      if (k % 2) anvil.Add(at + 0.25, strike(kAnvil, 1310, 0.0008, 0.3, random));
      if (k % 2) anvil.Add(at + 0.36, strike(kAnvil, 1310, 0.0008, 0.16, random));
    }
    // Has to follow the loop, because it works on what the layer already holds.
    soften(anvil, 3000);
  });
  layer(place, -31, [&](Stage& bellows) {
    for (const double at : {6.3, 8.2, 10.1}) {
      bellows.Add(at, puff(520, 0.8, 0.55, 0.16, 1, random));
      bellows.Add(at + 1.0, puff(800, 1.2, 0.25, 0.1, 0.3, random));
    }
  });
  layer(place, -33, [&](Stage& fire) { addFire(fire, 1.5, random); });
  addRoom(place, 0.7, 2400, 0.12);
  return place;
}

Stage hens() {
  RandomSequence random(205);
  Stage place(12, true);
  layer(place, -27, [&](Stage& talk) {
    const double pitch[] = {1, 0.88, 1.1};
    // The inner loop moves the same clock as the outer one, so a pause counts from the end of a
    // phrase. After its last cluck a hen waits 0.16 to 0.34 s plus 0.9 to 3.2 s.
    for (int hen = 0; hen < 3; ++hen)
      for (double at = hen * 1.7; at < 11.5 + hen * 0.3; at += random.Between(0.9, 3.2))
        for (int k = 1 + random.Below(4); k > 0; --k, at += random.Between(0.16, 0.34))
          talk.Add(at, cluck(0.25 * random.Unit() * pitch[hen], random), random.Between(.35, .8));
    // Five quick clucks, from 8.2 to 8.96 s, lead up to the big one at 9.2 s.
    for (double at = 8.2; at < 9.1; at += 0.19) talk.Add(at, cluck(0.1, random), 0.7);
    talk.Add(9.2, cluck(1, random), 1);  // an egg!
  });
  layer(place, -36, [&](Stage& straw) {
    for (const double start : {1.0, 3.9, 6.6, 10.4})
      for (int k = 0; k < 3; ++k)
        straw.Add(start + 0.21 * k, puff(1900, 0.8, 0.03, 0.035, random.Between(.5, 1), random));
  });
  addRoom(place, 0.4, 2600, 0.06);
  return place;
}

Stage goats() {
  RandomSequence random(206);
  Stage place(12, true);
  layer(place, -27, [&](Stage& talk) {
    talk.Add(1.1, bleat(285, 0.95, random), 1);
    talk.Add(2.6, bleat(350, 0.6, random), 0.55);  // the young one answers
    talk.Add(8.3, bleat(270, 0.75, random), 0.7);
    soften(talk, 3600);
  });
  layer(place, -33, [&](Stage& bell) {
    // The random delay is at most 0.05 s and the closest rings are 0.25 s apart, so they keep
    // their order.
    for (const double at : {0.5, 0.82, 4.4, 4.75, 5.0, 6.9, 10.2, 10.5})
      bell.Add(at + random.Between(0, 0.05), strike(kTinBell, 760, 0.0009, random.Between(.4, 1), random));
  });
  layer(place, -36, [&](Stage& grass) {  // tearing grass, then chewing it
    for (const double start : {3.6, 5.6, 9.6}) {
      grass.Add(start, puff(1900, 0.7, 0.07, 0.03, 1, random));
      for (int k = 0; k < 4; ++k) grass.Add(start + 0.5 + 0.36 * k, puff(850, 1, 0.05, 0.04, 0.45, random));
    }
  });
  addRoom(place, 0.4, 2600, 0.06);
  return place;
}

Stage bees() {
  RandomSequence random(207);
  Stage place(10, true);
  layer(place, -28, [&](Stage& hive) {
    // A new bee every 10 / 26 = 0.38 s, each lasting 3.5 to 6 s, so many overlap and blend into a
    // hum. The 10.0 repeats the length of the stage and has to change with it.
    for (int k = 0; k < 26; ++k)
      hive.Add(k * 10.0 / 26, bee(random.Between(175, 235), random.Between(3.5, 6), random), random.Between(.3, .7));
    soften(hive, 2500);
  });
  // Single bees in front of the hum, one at a time: the first is gone at 3.2 s, before the next at
  // 4.1 s, and that one at 7.3 s, before the last at 7.4 s. They are not softened like the hive.
  layer(place, -30, [&](Stage& visitors) {
    visitors.Add(0.6, bee(228, 2.6, random), 0.9);
    visitors.Add(4.1, bee(205, 3.2, random), 0.7);
    visitors.Add(7.4, bee(246, 2.0, random), 1);
  });
  return place;
}

Stage stream() {
  RandomSequence random(208);
  Stage place(11, true);
  layer(place, -28, [&](Stage& brook) { addWater(brook, 380, 1350, 3.6, 1, random); });
  layer(place, -31, [&](Stage& flow) { addAir(flow, 700, 1200, 0.5, 0.8, random); });
  return place;
}

Stage fountain() {
  RandomSequence random(209);
  Stage place(10, true);
  layer(place, -29, [&](Stage& basin) { addWater(basin, 420, 1900, 2.6, 1, random); });
  layer(place, -32, [&](Stage& jet) {
    // Shared by both sounds of the jet, so that they swell and fade together although each has its
    // own seed.
    const Signal sway = wander(jet.span, 0.5, random.Seed());
    jet.Wide(0, 1, random.Seed(), [&](uint32_t ear) { return leaves(jet.span, sway, 1700, 0.4, ear); });
    jet.Wide(0, 0.5, random.Seed(), [&](uint32_t ear) { return wind(jet.span, sway, 1200, 1700, 0.6, ear); });
  });
  addRoom(place, 0.6, 3000, 0.1);
  return place;
}

// Old timber under load: it sticks, slips, sticks. The faster it slips, the higher it complains.
Signal creak(double seconds, double slowest, double fastest, RandomSequence& random) {
  // The extra 0.2 s lets the planks ring out after the last slip.
  Signal out(size_t(frames(seconds + 0.2)));
  constexpr double kPlanks[] = {265, 430, 710, 1180};
  std::vector<Filter> planks;
  for (const double hz : kPlanks) planks.emplace_back(hz, 13);
  const Curve pace{{0, slowest}, {seconds * random.Between(.3, .6), fastest}, {seconds, slowest * 0.8}};
  const Curve load{{0, 0}, {seconds * .25, .8}, {seconds * .7, 1}, {seconds, 0}};
  double slip = 0, next = 1;
  Soften age(1600);
  for (size_t i = 0; i < out.size(); ++i) {
    const double t = double(i) / kRate;
    // Slips so far. The pace is in slips per second, so at 118 they come about 8.5 ms apart, and
    // at 34 about 29 ms. After the given time the count stands still and no more kicks follow.
    slip += t < seconds ? pace(t) / kRate : 0;
    double kick = 0;
    // The next threshold grows from the old threshold and not from the count, so overshoot does
    // not add up. Its random step keeps the kicks from being evenly spaced.
    if (slip >= next) kick = load(t) * random.Between(0.5, 1), next += random.About(1, 0.12);
    const double push = age(kick);
    // Lower planks are louder: the factor is about 15 at 265 Hz and 3.4 at 1180 Hz. The filters
    // run on every sample, also without a kick, because their ringing is the sound.
    for (size_t k = 0; k < planks.size(); ++k) out[i] += float(4000 / kPlanks[k] * planks[k].Around(push));
  }
  return out;
}

Stage wreck() {
  RandomSequence random(210);
  Stage place(12, true);
  layer(place, -30, [&](Stage& timber) {
    timber.Add(0.9, creak(1.5, 34, 118, random), 1);
    timber.Add(5.2, creak(0.9, 58, 185, random), 0.6);
    timber.Add(8.1, creak(1.9, 24, 82, random), 0.9);
    timber.Add(10.6, strike(kHollowWood, 140, 0.004, 0.5, random));
  });
  layer(place, -29, [&](Stage& hull) { addSurf(hull, 3, 0.5, 1, random); });
  layer(place, -32, [&](Stage& bilge) { addWater(bilge, 16, 380, 2.4, 1, random); });
  addRoom(place, 0.9, 1500, 0.15);
  return place;
}

// A named constant, because each Sound keeps a reference to its kind, which has to live as long as
// the table.
constexpr SoundKind kPlace{true, -26, -9, 0.2};

}  // namespace

// Stands outside the unnamed namespace so that it can define the table declared in Sound.h. A
// program can have only one such definition. The functions are stored here, not called.
const std::vector<Sound> kSounds = {
    {"Idle_CampFire", kPlace, campFire}, {"Idle_Workshop", kPlace, workshop}, {"Idle_Kitchen", kPlace, kitchen},
    {"Idle_Smithy", kPlace, smithy},     {"Idle_Hens", kPlace, hens},         {"Idle_Goats", kPlace, goats},
    {"Idle_Bees", kPlace, bees},         {"Idle_Stream", kPlace, stream},     {"Idle_Fountain", kPlace, fountain},
    {"Idle_Wreck", kPlace, wreck},
};
