#pragma once
#include <span>
#include <vector>

// Chooses how large the world is drawn and how smooth its edges are, so that pictures keep within their time. The
// interface always has full size.
//
// Behind the loading picture a few steps find the right level. In play it goes down after a second of slow pictures,
// and up only after a long quiet time; after a step up that failed it waits twice as long.
class Quality {
 public:
  struct Level {
    float scale;  // of the picture's width and height
    int samples;  // a pixel
  };

  // `budget`: milliseconds that a picture may take.
  Quality(bool isSoftware, float budget);

  const Level& GetLevel() const { return m_levels[size_t(m_level)]; }
  // The first search is over: the loading picture may go.
  bool IsSettled() const { return m_isSettled; }

  // Tell it after every picture how long that took, waits for the screen left out. True: the level is another one now.
  bool Took(float milliseconds);

 private:
  bool Judge(float usual);
  bool Move(int by);

  const float m_budget;
  const std::span<const Level> m_levels;
  int m_level;
  int m_lastStep = 0;  // -1 down, 1 up
  int m_quietRuns = 0, m_patience;
  int m_skipped;  // pictures that do not count: the first ones of a level are slow
  bool m_isSettled = false;
  std::vector<float> m_times;
};
