#pragma once
#include <string>

// Averages the frame time over 16 frames and shows it as text: "FPS:40" and, on a second line, "MS:25".
class FrameRateCounter {
 public:
  // `seconds` is the time since the last frame. Returns true when the text was updated.
  bool AddFrame(double seconds);
  const std::string& GetText() const { return m_text; }
  float GetFramesPerSecond() const { return m_framesPerSecond; }

 private:
  int m_frames = 0;
  double m_seconds = 0;
  float m_framesPerSecond = 0;
  std::string m_text = "FPS:";
};
