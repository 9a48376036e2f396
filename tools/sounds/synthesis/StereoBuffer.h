#pragma once
#include "synthesis/Filters.h"
#include "synthesis/SoundRandom.h"

// A stereo buffer into which the layers of a sound are mixed. In a looping buffer, audio that extends past the end
// wraps around to the beginning, so that the loop is seamless.
class StereoBuffer {
 public:
  explicit StereoBuffer(double seconds, bool loops = false)
      : left(size_t(frames(seconds))), right(left.size()), span{frames(seconds), loops} {}

  double Seconds() const { return span.length / kRate; }

  // Mixes in a mono signal at a time in seconds. `side` is the stereo position, from -1 (left) to 1 (right).
  void Add(double at, const Signal& sound, double gain = 1, double side = 0);
  void Add(const StereoBuffer& other, double gain = 1);

  // Mixes in a wide sound such as wind. `make(seed)` generates an independent signal for each channel.
  template <class Make>
  void Wide(double at, double gain, uint32_t seed, Make make) {
    Mix(left, at, make(seed), gain);
    Mix(right, at, make(seed + 1000), gain);
  }

  Signal left, right;
  const Span span;

 private:
  void Mix(Signal& channel, double at, const Signal& sound, double gain);
};

// Calls `happen(time)` at random times over the whole length, on average `perSecond` times a second.
template <class Happen>
void scatter(const StereoBuffer& buffer, double perSecond, SoundRandom& random, Happen happen) {
  const int count = int(std::lround(buffer.Seconds() * perSecond));
  for (int k = 0; k < count; ++k) happen(random.Between(0, buffer.Seconds()));
}

// Filters both channels, seamlessly for a looping buffer. `make()` returns a new filter for each channel.
template <class Make>
void applyFilter(StereoBuffer& buffer, Make make) {
  for (Signal* channel : {&buffer.left, &buffer.right}) {
    auto filter = make();
    *channel = render(buffer.span, [&](int i) { return filter((*channel)[size_t(i)]); });
  }
}

// Applies a first-order low-pass filter.
void lowPass(StereoBuffer& buffer, double hz);

// Amplifies frequencies above `hz`. An amount of 1 doubles them.
void boostHighs(StereoBuffer& buffer, double hz, double amount);

// Fades the beginning in.
void fadeIn(StereoBuffer& buffer, double seconds);
