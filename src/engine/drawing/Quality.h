#pragma once
#include <span>
#include <vector>

// Dynamic resolution: chooses the world's render scale and MSAA samples so that frames stay within their time budget.
// The interface is always drawn at full resolution.
//
// The initial level is found behind the load screen, within a few seconds even at one frame per second. During play,
// the level drops after about a second of slow frames, and rises only after a long run of fast ones. If the higher
// level turns out to be too slow, the wait before the next attempt doubles.
class Quality {
 public:
  struct Level {
    float scale;  // of the window's width and height
    int samples;  // MSAA samples per pixel
  };

  // `budget` is the target frame time in milliseconds.
  Quality(bool isSoftware, float budget);

  const Level& GetLevel() const { return m_levels[size_t(m_level)]; }
  // True once the initial level is found, so that the load screen can close.
  bool IsSettled() const { return m_isSettled; }

  // Reports a frame's render time, without the wait for vsync. Returns whether the level changed.
  bool AddFrameTime(float milliseconds);

 private:
  bool Evaluate(float median);
  bool ChangeLevel(int by);

  const float m_budget;
  const std::span<const Level> m_levels;
  int m_level;
  int m_lastChange = 0;  // -1 down, 1 up
  int m_fastRuns = 0, m_runsBeforeRaise;
  int m_skipped;           // frames to ignore, because the first ones after a level change are slow
  float m_searchTime = 0;  // milliseconds until the initial level is found
  bool m_isSettled = false;
  std::vector<float> m_times;
};
