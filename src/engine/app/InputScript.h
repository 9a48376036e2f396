#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/input/Input.h"

// Replays input events from a file, one event per line:
//
//   FRAME touch FINGER began|moved|ended X Y      in pixels from the bottom left
//   FRAME wheel NOTCHES X Y                       at a mouse position; positive notches turn away from the player
//   FRAME key NAME                                presses and releases a key
//   FRAME text STRING                             types text
//   FRAME clock +SECONDS                          moves the system date
class InputScript {
 public:
  // Throws SourceError for an invalid line.
  void Read(const std::string& path);
  // Injects this frame's events in file order.
  void Play(int64_t frame);

 private:
  struct Event {
    enum Kind { eTouch, eWheel, eKey, eText, eClock } kind;
    int64_t frame;
    int finger = 0;
    FingerTouch::Phase phase = FingerTouch::eBegan;
    Vector2 position{0};
    float notches = 0;
    double seconds = 0;
    std::string text = {};
  };
  std::vector<Event> m_events;  // by frame
  size_t m_next = 0;
};
