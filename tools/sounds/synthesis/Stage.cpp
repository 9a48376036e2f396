/*
 * Sums sounds and whole stages into two channels through Pour, then filters or fades them in
 * place, so these effects reach only what was added before.
 */
#include "synthesis/Stage.h"

#include "synthesis/Curve.h"

void Stage::Add(double at, const Signal& sound, double gain, double side) {
  // Side 0 gives 45 degrees, where the root of 2 brings both gains back to 1; side 1 gives about
  // 1.41 right and 0 left.
  const double angle = (side + 1) * kTau / 8;
  Pour(left, at, sound, gain * std::cos(angle) * std::sqrt(2));
  Pour(right, at, sound, gain * std::sin(angle) * std::sqrt(2));
}

void Stage::Add(const Stage& other, double gain) {
  Pour(left, 0, other.left, gain);
  Pour(right, 0, other.right, gain);
}

void Stage::Pour(Signal& channel, double at, const Signal& sound, double gain) {
  const int size = span.length, start = frames(at);  // before the beginning: on a ring from the end, else cut off
  // With size 100 and start -30, a ring begins at 70; otherwise sample 30 lands at 0.
  size_t to = size_t(span.ring ? (start % size + size) % size : std::max(0, start));
  for (size_t i = span.ring ? 0 : size_t(std::max(0, -start)); i < sound.size(); ++i, ++to) {
    if (to >= channel.size()) {
      if (!span.ring) return;
      to = 0;
    }
    channel[to] += float(gain) * sound[i];
  }
}

void soften(Stage& stage, double hz) {
  shape(stage, [=] { return Soften(hz); });
}

void brighten(Stage& stage, double hz, double amount) {
  shape(stage, [=] { return [=, air = Filter(hz)](double x) mutable { return x + amount * air.Above(x); }; });
}

void swellIn(Stage& stage, double seconds) {
  const Curve level{{0, 0.05}, {seconds, 1}};
  // `seconds` must not exceed the stage's length, because the index is unchecked.
  for (Signal* channel : {&stage.left, &stage.right})
    for (int i = 0; i < frames(seconds); ++i) (*channel)[size_t(i)] *= float(level(i / kRate));
}
