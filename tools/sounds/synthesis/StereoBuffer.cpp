/*
 * Layers sounds in a stereo buffer by adding samples through Mix, and applies filters and a fade
 * to everything mixed in so far.
 */
#include "synthesis/StereoBuffer.h"

#include "synthesis/Curve.h"

void StereoBuffer::Add(double at, const Signal& sound, double gain, double side) {
  const double angle = (side + 1) * kTau / 8;
  // The squares of both factors always sum to 2, so the power stays equal at every `side`.
  Mix(left, at, sound, gain * std::cos(angle) * std::sqrt(2));
  Mix(right, at, sound, gain * std::sin(angle) * std::sqrt(2));
}

void StereoBuffer::Add(const StereoBuffer& other, double gain) {
  Mix(left, 0, other.left, gain);
  Mix(right, 0, other.right, gain);
}

void StereoBuffer::Mix(Signal& channel, double at, const Signal& sound, double gain) {
  const int size = span.length, start = frames(at);  // a negative start wraps around in a loop and is cut off otherwise
  // The second % is needed because a negative start leaves a negative remainder: with size 100,
  // -130 gives -30, then 70.
  size_t to = size_t(span.loops ? (start % size + size) % size : std::max(0, start));
  for (size_t i = span.loops ? 0 : size_t(std::max(0, -start)); i < sound.size(); ++i, ++to) {
    if (to >= channel.size()) {
      if (!span.loops) return;
      // A sound longer than the loop wraps repeatedly and adds onto itself.
      to = 0;
    }
    channel[to] += float(gain) * sound[i];
  }
}

void lowPass(StereoBuffer& buffer, double hz) {
  applyFilter(buffer, [=] { return OnePoleLowPass(hz); });
}

void boostHighs(StereoBuffer& buffer, double hz, double amount) {
  // The filter changes with each sample, hence `mutable` and a separate copy for each channel.
  applyFilter(buffer, [=] { return [=, air = Filter(hz)](double x) mutable { return x + amount * air.HighPass(x); }; });
}

void fadeIn(StereoBuffer& buffer, double seconds) {
  // The fade starts at 0.05, not at silence.
  const Curve level{{0, 0.05}, {seconds, 1}};
  for (Signal* channel : {&buffer.left, &buffer.right})
    for (int i = 0; i < frames(seconds); ++i) (*channel)[size_t(i)] *= float(level(i / kRate));
}
