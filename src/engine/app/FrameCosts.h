#pragma once
#include <string>
#include <vector>

// Collects per-frame statistics for --stats: CPU time, draw counts and memory.
class FrameCosts {
 public:
  explicit FrameCosts(bool isWanted) : m_isWanted(isWanted) {}

  // Call these in order every frame. Call Drawn only for rendered frames, after the GPU has finished.
  void Begin();
  void Stepped();
  void Drawn();
  void End();

  bool Save(const std::string& path) const;  // as JSON

 private:
  bool m_isWanted;
  double m_processStart = 0, m_threadStart = 0, m_drawingStart = 0;
  std::vector<float> m_frames;       // CPU time of all threads, ms
  std::vector<float> m_steps;        // CPU time of the game update, ms
  std::vector<float> m_renderTimes;  // from the end of the update until the GPU is done, ms
  std::vector<float> m_draws, m_triangles, m_sprites;
};
