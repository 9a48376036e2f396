#include "synthesis/Loudness.h"

#include <array>

namespace {

// The frequency weighting of ITU-R BS.1770.
class LoudnessFilter {
 public:
  LoudnessFilter() {
    const double k = std::tan(kTau / 2 * 1681.9745 / kRate), q = 0.7071752, high = decibels(3.999844);
    const double middle = std::pow(high, 0.4996668), whole = 1 + k / q + k * k;
    m_shelf = {(high + middle * k / q + k * k) / whole, 2 * (k * k - high) / whole,
               (high - middle * k / q + k * k) / whole, 2 * (k * k - 1) / whole, (1 - k / q + k * k) / whole};
    const double l = std::tan(kTau / 2 * 38.13547 / kRate), r = 0.5003270, all = 1 + l / r + l * l;
    m_rumble = {1, -2, 1, 2 * (l * l - 1) / all, (1 - l / r + l * l) / all};
  }
  double operator()(double x) { return Pass(m_rumble, m_lows, Pass(m_shelf, m_highs, x)); }

 private:
  using Coefficients = std::array<double, 5>;
  using Memory = std::array<double, 2>;
  static double Pass(const Coefficients& c, Memory& memory, double x) {
    const double y = c[0] * x + memory[0];
    memory = {c[1] * x - c[3] * y + memory[1], c[2] * x - c[4] * y};
    return y;
  }
  Coefficients m_shelf, m_rumble;
  Memory m_highs{}, m_lows{};
};

}  // namespace

double loudness(const StereoBuffer& buffer, bool mono) {
  const size_t step = size_t(frames(0.1)), steps = std::max<size_t>(4, (buffer.left.size() + step - 1) / step);
  std::vector<double> power(steps);
  for (const Signal* channel : {&buffer.left, &buffer.right}) {
    LoudnessFilter weight;
    for (size_t i = 0; i < channel->size(); ++i) {
      const double heard = weight((*channel)[i]);
      power[i / step] += heard * heard / double(4 * step);
    }
  }
  std::vector<double> blocks;
  for (size_t k = 0; k + 4 <= steps; ++k)
    blocks.push_back((power[k] + power[k + 1] + power[k + 2] + power[k + 3]) * (mono ? 0.5 : 1));
  const auto average = [&](double gate) {
    double sum = 0, count = 0;
    for (const double block : blocks)
      if (block > gate) sum += block, ++count;
    return count > 0 ? sum / count : 1e-12;
  };
  const auto lufs = [](double heard) { return -0.691 + 10 * std::log10(heard); };
  return lufs(average(average(1e-7) * 0.1));
}

void limit(StereoBuffer& buffer, double ceiling) {
  const size_t size = buffer.left.size();
  Signal gain(size);
  for (size_t i = 0; i < size; ++i)
    gain[i] = float(std::min(1.0, ceiling / std::max({1e-9f, std::abs(buffer.left[i]), std::abs(buffer.right[i])})));
  const float attack = 1.0f / float(frames(0.002)), release = 1.0f / float(frames(0.12));
  for (int round = 0; round < (buffer.span.loops ? 2 : 1); ++round) {
    float before = round == 0 ? 1 : gain[size - 1];
    for (size_t i = 0; i < size; ++i) before = gain[i] = std::min(gain[i], before + release);
    float after = round == 0 ? 1 : gain[0];
    for (size_t i = size; i-- > 0;) after = gain[i] = std::min(gain[i], after + attack);
  }
  for (size_t i = 0; i < size; ++i) {
    buffer.left[i] *= gain[i];
    buffer.right[i] *= gain[i];
  }
}
