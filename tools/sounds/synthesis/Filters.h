#pragma once
#include "synthesis/Signal.h"

// A first-order low-pass filter: -6 dB per octave above the corner frequency.
class OnePoleLowPass {
 public:
  explicit OnePoleLowPass(double hz) : m_pull(1 - std::exp(-kTau * hz / kRate)) {}
  double operator()(double x) { return m_value += m_pull * (x - m_value); }

 private:
  double m_pull, m_value = 0;
};

// A second-order state-variable filter. Call only one of the three pass functions for each sample. The frequency may
// change while it runs.
class Filter {
 public:
  explicit Filter(double hz = 1000, double sharpness = 0.7) { Tune(hz, sharpness); }

  void Tune(double hz, double sharpness) {
    const double g = std::tan(kTau / 2 * std::min(hz, 0.45 * kRate) / kRate);
    m_damp = 1 / sharpness;
    m_a1 = 1 / (1 + g * (g + m_damp));
    m_a2 = g * m_a1;
    m_a3 = g * m_a2;
  }

  double LowPass(double x) { return Split(x).low; }
  double BandPass(double x) { return Split(x).band; }
  double HighPass(double x) { return Split(x).high; }

 private:
  struct Parts {
    double low, band, high;
  };

  Parts Split(double x) {
    const double v3 = x - m_s2, v1 = m_a1 * m_s1 + m_a2 * v3, v2 = m_s2 + m_a2 * m_s1 + m_a3 * v3;
    m_s1 = 2 * v1 - m_s1;
    m_s2 = 2 * v2 - m_s2;
    const double band = m_damp * v1;
    return {v2, band, x - band - v2};
  }

  double m_damp, m_a1, m_a2, m_a3, m_s1 = 0, m_s2 = 0;
};
