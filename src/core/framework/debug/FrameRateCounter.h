#pragma once
#include <string>

// How fast pictures come, as text for developers: "FPS:40" and, below it, "MS:25". Averages over 16 pictures.
class FrameRateCounter {
 public:
  // Takes the seconds since the last picture; true when there is a new text.
  bool AddFrame(double seconds);
  const std::string& GetText() const { return m_text; }
  float GetFramesPerSecond() const { return m_framesPerSecond; }

 private:
  int m_frames = 0;
  double m_seconds = 0;
  float m_framesPerSecond = 0;
  std::string m_text = "FPS:";
};
