#include "core/framework/debug/FrameRateCounter.h"

#include <cstdio>

// At most one decimal, without redundant zeros: "39.5", "40", ".3", "".
static std::string brief(double value) {
  char digits[32];
  std::snprintf(digits, sizeof digits, "%.1f", value);
  std::string text = digits;
  if (text.ends_with(".0")) text.resize(text.size() - 2);
  if (text.starts_with("0")) text.erase(0, 1);
  return text;
}

bool FrameRateCounter::AddFrame(double seconds) {
  m_seconds += seconds;
  if (++m_frames <= 15) return false;
  const double average = m_seconds / m_frames;
  m_framesPerSecond = average > 0 ? float(1 / average) : 0;
  m_text = "FPS:" + brief(m_framesPerSecond) + "\nMS:" + brief(1000 * average);
  m_frames = 0;
  m_seconds = 0;
  return true;
}
