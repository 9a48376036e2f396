/*
 * Measures loudness with libebur128 and limits peaks with a gain curve that both channels share,
 * which keeps the stereo image steady.
 */
#include "synthesis/Loudness.h"

#include <ebur128.h>
#include <memory>

double loudness(const StereoBuffer& buffer, bool mono) {
  // The rest of the last step stays silent: 50000 samples are padded to 12 steps of 4410.
  const size_t step = size_t(frames(0.1)), size = buffer.left.size();
  // Only whole steps are measured, and at least four of them.
  std::vector<float> padded(2 * std::max(4 * step, (size + step - 1) / step * step));
  for (size_t i = 0; i < size; ++i) padded[2 * i] = buffer.left[i], padded[2 * i + 1] = buffer.right[i];

  ebur128_state* meter = ebur128_init(2, size_t(kRate), EBUR128_MODE_I);
  if (mono) ebur128_set_channel(meter, 1, EBUR128_UNUSED);
  ebur128_add_frames_float(meter, padded.data(), padded.size() / 2);
  double lufs = 0;
  ebur128_loudness_global(meter, &lufs);
  ebur128_destroy(&meter);
  return lufs;
}

void limit(StereoBuffer& buffer, double ceiling) {
  const size_t size = buffer.left.size();
  Signal gain(size);
  for (size_t i = 0; i < size; ++i)
    gain[i] = float(std::min(1.0, ceiling / std::max({1e-9f, std::abs(buffer.left[i]), std::abs(buffer.right[i])})));
  const float attack = 1.0f / float(frames(0.002)), release = 1.0f / float(frames(0.12));
  for (int round = 0; round < (buffer.span.loops ? 2 : 1); ++round) {
    float before = round == 0 ? 1 : gain[size - 1];
    // The forward pass slows the recovery after a peak, the backward pass lowers the gain ahead of
    // it. Both only ever reduce the gain, so the ceiling holds. At half gain, the descent starts
    // 44 samples early. For a loop, the second round carries the gain across the seam.
    for (size_t i = 0; i < size; ++i) before = gain[i] = std::min(gain[i], before + release);
    float after = round == 0 ? 1 : gain[0];
    for (size_t i = size; i-- > 0;) after = gain[i] = std::min(gain[i], after + attack);
  }
  for (size_t i = 0; i < size; ++i) {
    buffer.left[i] *= gain[i];
    buffer.right[i] *= gain[i];
  }
}
