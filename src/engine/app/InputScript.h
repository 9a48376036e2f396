#pragma once
#include <cstdint>
#include <string>
#include <vector>

#include "engine/input/Input.h"

// Replays touches, keys and text from a file, one event per line:
//
//   FRAME touch FINGER began|moved|ended X Y      pixels from the bottom left
//   FRAME wheel NOTCHES X Y                       with the mouse there; away from the player is positive
//   FRAME key NAME                                pressed and let go
//   FRAME text STRING
//   FRAME clock +SECONDS                          the device's date jumps
class InputScript {
 public:
  // Throws SourceError for a line that makes no sense.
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
