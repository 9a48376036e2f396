#pragma once
#include <string>

// The frame rate as text for developers: "FPS:40" and, below it, "MS:25". It averages over 16 frames.
class FrameRateCounter {
 public:
  // Takes the seconds since the last frame; returns true when the text was updated.
  bool AddFrame(double seconds);
  const std::string& GetText() const { return m_text; }
  float GetFramesPerSecond() const { return m_framesPerSecond; }

 private:
  int m_frames = 0;
  double m_seconds = 0;
  float m_framesPerSecond = 0;
  std::string m_text = "FPS:";
};
