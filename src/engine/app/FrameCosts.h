#pragma once
#include <string>
#include <vector>

// What the frames of a run cost: processor time, drawing and memory.
class FrameCosts {
 public:
  explicit FrameCosts(bool isWanted) : m_isWanted(isWanted) {}

  // Called in this order in every frame; Drawn only in those with a picture, after the card has finished it.
  void Begin();
  void Stepped();
  void Drawn();
  void End();

  bool Save(const std::string& path) const;  // as JSON

 private:
  bool m_isWanted;
  double m_processStart = 0, m_threadStart = 0, m_drawingStart = 0;
  std::vector<float> m_frames;    // processor time of all threads, ms
  std::vector<float> m_steps;     // of it the game itself, ms
  std::vector<float> m_renderTimes;  // from the game's last word to the finished picture, ms
  std::vector<float> m_draws, m_triangles, m_sprites;
};
