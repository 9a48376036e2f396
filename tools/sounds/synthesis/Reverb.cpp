/*
 * Sends both channels through short all-pass filters into a network of delay lines that feed each
 * other, and adds the result to the dry sound. The left channel feeds and hears the even lines,
 * the right one the odd lines; the feedback mixes them.
 */
#include "synthesis/Reverb.h"

namespace {

// An all-pass filter, which spreads a click over time without changing the spectrum.
class AllPass {
 public:
  explicit AllPass(int length) : m_line(size_t(length)) {}
  // A click of 1 comes out as 0.6 at once, 0.64 after one length and -0.384 after two.
  double operator()(double x) {
    const double before = m_line[m_at], in = x - 0.6 * before;
    m_line[m_at] = float(in);
    m_at = (m_at + 1) % m_line.size();
    return before + 0.6 * in;
  }

 private:
  Signal m_line;
  size_t m_at = 0;
};

// A feedback delay network with eight delay lines, which decays by 60 dB in `seconds`.
class Reverb {
 public:
  Reverb(double seconds, double brightness) {
    // The lengths share no common factor, so that echoes seldom coincide. The feedback depends on
    // the length to let all lines decay equally fast: for 2 s, the shortest gets about 0.92.
    for (const int length : {1031, 1327, 1523, 1801, 2053, 2311, 2591, 2903})
      m_lines.push_back(
          {Signal(size_t(length)), std::pow(10, -3 * length / (seconds * kRate)), OnePoleLowPass(brightness), 0});
  }

  // Replaces a pair of input samples by the reverb's output.
  void Step(double& left, double& right) {
    double sum = 0;
    for (DelayLine& line : m_lines)
      sum += line.output = line.feedback * line.damping(line.samples[m_now % line.samples.size()]);
    const double in[2] = {m_late[0](m_early[0](left)), m_late[1](m_early[1](right))};
    // Subtracting a quarter of the sum from eight lines preserves the energy: a single 1 becomes
    // 0.75 and seven times -0.25, whose squares add up to 1.
    for (size_t k = 0; k < m_lines.size(); ++k)
      m_lines[k].samples[m_now % m_lines[k].samples.size()] = float(m_lines[k].output - sum / 4 + in[k % 2]);
    ++m_now;
    left = m_lines[0].output - m_lines[2].output + m_lines[4].output - m_lines[6].output;
    right = m_lines[1].output - m_lines[3].output + m_lines[5].output - m_lines[7].output;
  }

 private:
  struct DelayLine {
    Signal samples;
    double feedback;
    OnePoleLowPass damping;
    double output;
  };
  std::vector<DelayLine> m_lines;
  AllPass m_early[2]{AllPass(142), AllPass(163)}, m_late[2]{AllPass(379), AllPass(421)};
  size_t m_now = 0;
};

}  // namespace

void addReverb(StereoBuffer& buffer, double seconds, double brightness, double wet) {
  Reverb room(seconds, brightness);
  Signal right(buffer.right.size());
  const Signal left = render(buffer.span, [&](int i) {
    double a = buffer.left[size_t(i)], b = buffer.right[size_t(i)];
    room.Step(a, b);
    right[size_t(i)] = float(b);
    return a;
  });
  // Mixed in only after rendering, because a loop reads its last three seconds twice and must find
  // them dry both times.
  for (size_t i = 0; i < left.size(); ++i) {
    buffer.left[i] += float(wet) * left[i];
    buffer.right[i] += float(wet) * right[i];
  }
}
