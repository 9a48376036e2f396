#pragma once
#include "synthesis/Filters.h"
#include "synthesis/RandomSequence.h"

// Where the layers of a sound come together. On a ring, whatever runs over the end comes in again at the beginning, so
// a loop has no seam.
class Stage {
 public:
  explicit Stage(double seconds, bool ring = false)
      : left(size_t(frames(seconds))), right(left.size()), span{frames(seconds), ring} {}

  double Seconds() const { return span.length / kRate; }

  // Places a sound; `side` goes from -1 (left) to 1 (right).
  void Add(double at, const Signal& sound, double gain = 1, double side = 0);
  void Add(const Stage& other, double gain = 1);

  // Places something broad, a wind or a wave: `make(seed)` is asked once for each ear.
  template <class Make>
  void Wide(double at, double gain, uint32_t seed, Make make) {
    Pour(left, at, make(seed), gain);
    Pour(right, at, make(seed + 1000), gain);
  }

  Signal left, right;
  const Span span;

 private:
  void Pour(Signal& channel, double at, const Signal& sound, double gain);
};

// Lets something happen `perSecond` times a second, at chance moments over the whole length.
template <class Happen>
void scatter(const Stage& stage, double perSecond, RandomSequence& random, Happen happen) {
  const int count = int(std::lround(stage.Seconds() * perSecond));
  for (int k = 0; k < count; ++k) happen(random.Between(0, stage.Seconds()));
}

// Runs a filter over both channels, closed on a ring: `make()` gives a fresh one for each ear.
template <class Make>
void shape(Stage& stage, Make make) {
  for (Signal* channel : {&stage.left, &stage.right}) {
    auto filter = make();
    *channel = render(stage.span, [&](int i) { return filter((*channel)[size_t(i)]); });
  }
}

// Takes the edge off the whole stage.
void soften(Stage& stage, double hz);

// Lifts what lies above a frequency; 1 doubles it.
void brighten(Stage& stage, double hz, double amount);

// Lets the beginning grow out of the quiet.
void swellIn(Stage& stage, double seconds);
